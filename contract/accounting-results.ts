// What the books answer. Amounts are whole halalas, and times ISO-8601 texts; no schema checks these results.

export type AccountType = 'asset' | 'liability' | 'equity' | 'revenue' | 'expense'
/**
 * The aging query lists the same two values on its own, so a new party type has to be added there
 * as well.
 */
export type PartyType = 'customer' | 'supplier'
export type AssetStatus = 'active' | 'fully_depreciated' | 'disposed'

/** Where a journal entry comes from. */
export type EntrySource =
  | 'opening'
  | 'sale'
  | 'sale_return'
  | 'purchase'
  | 'purchase_return'
  | 'customer_payment'
  | 'supplier_payment'
  | 'cash_tx'
  | 'shift_diff'
  | 'stock_move'
  | 'manual'
  | 'reversal'
  | 'asset_acquisition'
  | 'depreciation'
  | 'asset_disposal'
  | 'year_close'

export interface AccountingStatus {
  enabled: boolean
  cutoverAt: string | null
  /**
   * A date rather than a flag: days up to and including it are locked. Null when there is no such
   * day.
   */
  lockedThrough: string | null
  /** The last year whose profit was moved on. Its months can be locked without that. */
  closedYear: number | null
  pendingFailures: number
  defaultCostCenterId: string | null
}

export interface AccountSummary {
  id: string
  code: string
  nameAr: string
  nameEn: string
  /**
   * The schema for creating an account repeats these five types, so both lists must change
   * together.
   */
  type: AccountType
  /**
   * An account's ledger ignores this side and gives debits less credits. With 200 debited and 700
   * credited, it shows -500 even where credit is the normal side.
   */
  normalSide: 'debit' | 'credit'
  parentId: string | null
  systemKey: string | null
  isPostable: boolean
  isActive: boolean
  isSystem: boolean
}

export interface JournalLineSummary {
  accountId: string
  accountCode: string
  accountNameAr: string
  accountNameEn: string
  /**
   * Two separate amounts, unlike a reconciliation item, which has one signed amount.
   */
  debitCents: number
  creditCents: number
  memo: string | null
  partyType: PartyType | null
  partyId: string | null
}

export interface JournalEntrySummary {
  id: string
  number: number
  entryDate: string
  description: string
  sourceType: EntrySource
  sourceId: string | null
  /**
   * Points back to the entry that this one reverses; the next field is the link in the other
   * direction.
   */
  reversesId: string | null
  /** Null again when the reversal was itself reversed. */
  reversedById: string | null
  canBeReversed: boolean
  reference: string | null
  /**
   * Describes the file without its content. Opening it takes a separate request with the entry's
   * id.
   */
  attachment: { fileName: string; mimeType: string; sizeBytes: number } | null
  totalCents: number
  lines: JournalLineSummary[]
}

export interface JournalPage {
  total: number
  /**
   * The query may leave out page and page size, but the answer states both.
   */
  page: number
  pageSize: number
  items: JournalEntrySummary[]
}

export interface IntegrityReport {
  enabled: boolean
  checks: IntegrityCheck[]
  pendingFailures: number
  healthy: boolean
}

export interface IntegrityCheck {
  id: 'trial_balance' | 'inventory' | 'receivables' | 'payables' | 'fixed_assets' | 'depreciation'
  ok: boolean
  /**
   * Both amounts are given beside the verdict, so the gap can be shown: 10000 against 9750 is 250
   * halalas.
   */
  ledgerCents: number
  expectedCents: number
}

export interface PostingFailureSummary {
  id: string
  sourceType: EntrySource
  /**
   * Not null here, although an entry's sourceId may be: a failure names the document it belongs
   * to.
   */
  sourceId: string
  error: string
  attempts: number
  updatedAt: string
}

/** How many documents a posting pass dealt with. */
export interface PostingOutcome {
  posted: number
  failed: number
}

export interface AssetSummary {
  id: string
  name: string
  costCents: number
  salvageCents: number
  usefulLifeMonths: number
  purchaseDate: string
  fundedFrom: 'cash' | 'bank' | 'opening'
  depreciatedMonths: number
  accumulatedCents: number
  bookValueCents: number
  status: AssetStatus
}

export interface DepreciationOutcome {
  /** Months of assets, also those without an amount. */
  entries: number
  totalCents: number
}

export interface YearCloseOutcome {
  year: number
  /** Negative for a loss. */
  profitCents: number
  entryPosted: boolean
}

export interface MonthCloseSummary {
  id: string
  year: number
  month: number
  closedAt: string
  /**
   * Null for a month that wasn't reopened. The type doesn't tie this to the reason below, so check
   * each for null.
   */
  reopenedAt: string | null
  reopenReason: string | null
}

export interface ReconciliationItem {
  lineId: string
  entryNumber: number
  date: string
  description: string
  sourceType: EntrySource
  /** Positive for money that came in. */
  amountCents: number
}

export interface ReconciliationView {
  bookBalanceCents: number
  clearedBalanceCents: number
  open: ReconciliationItem[]
  history: { id: string; statementDate: string; statementBalanceCents: number; createdAt: string }[]
}

export interface CostCenterSummary {
  id: string
  code: string
  name: string
  isActive: boolean
}

export interface BudgetLine {
  accountId: string
  amountCents: number
}
