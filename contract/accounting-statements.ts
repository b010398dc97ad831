// The statements of the books. Amounts are whole halalas; no schema checks these results.
import type { AccountSummary, AccountType, EntrySource } from './accounting-results.ts'

/** An account among the rows of a statement. */
export interface NamedAccount {
  accountId: string
  code: string
  nameAr: string
  nameEn: string
}

interface TrialBalanceRow extends NamedAccount {
  type: AccountType
  debitCents: number
  creditCents: number
  balanceDebitCents: number
  balanceCreditCents: number
}

export interface TrialBalance {
  rows: TrialBalanceRow[]
  /** Of the balances, not of the sums. */
  totalDebitCents: number
  totalCreditCents: number
  balanced: boolean
}

/** Balances are debits less credits, whatever the account's normal side. */
export interface AccountLedger {
  account: Pick<AccountSummary, 'id' | 'code' | 'nameAr' | 'nameEn' | 'normalSide'>
  openingCents: number
  closingCents: number
  rows: LedgerRow[]
}

interface LedgerRow {
  entryNumber: number
  date: string
  description: string
  sourceType: EntrySource
  memo: string | null
  debitCents: number
  creditCents: number
  runningCents: number
}

/** Revenue earned and expense spent are positive, so returns are negative. */
export interface IncomeStatement {
  rows: IncomeRow[]
  revenueCents: number
  expenseCents: number
  cogsCents: number
  salesRevenueCents: number
  otherIncomeCents: number
  grossProfitCents: number
  netProfitCents: number
}

export interface IncomeRow extends NamedAccount {
  type: AccountType
  systemKey: string | null
  amountCents: number
}

export interface BalanceSheetRow extends NamedAccount {
  amountCents: number
}

export interface BalanceSheet {
  assets: BalanceSheetRow[]
  liabilities: BalanceSheetRow[]
  equity: BalanceSheetRow[]
  /** The profit of the years that aren't closed. */
  currentEarningsCents: number
  totalAssetsCents: number
  totalLiabilitiesCents: number
  totalEquityCents: number
  balanced: boolean
}

export interface VatReturn extends VatFigures {
  /** By the shop's documents, where it had any in the part of the period before the books began. */
  beforeBooks?: VatFigures & {
    booksBeganAt: string
    /** VAT of those days was entered by hand as well, so a total would count it twice. */
    isInBooksToo: boolean
  }
}

export interface VatFigures {
  taxableSalesCents: number
  salesReturnsCents: number
  netTaxableSalesCents: number
  outputVatCents: number
  inputVatCents: number
  netVatPayableCents: number
}

/** By days since the open item: 0 to 30, 31 to 60, 61 to 90, 91 to 120, and more. */
export interface AgingBuckets {
  currentCents: number
  d30Cents: number
  d60Cents: number
  d90Cents: number
  over90Cents: number
  totalCents: number
}

export interface AgingReport {
  parties: (AgingBuckets & { partyId: string; name: string })[]
  totals: AgingBuckets
}

export type CashFlowCategory = 'operating' | 'investing' | 'financing'

export interface CashFlow {
  openingCents: number
  operatingCents: number
  investingCents: number
  financingCents: number
  netChangeCents: number
  closingCents: number
  reconciles: boolean
  rows: { category: CashFlowCategory; sourceType: EntrySource; inflowCents: number; outflowCents: number }[]
}

/** The row without an id is that of the lines without a cost centre. */
export interface CostCenterReport {
  rows: {
    id: string | null
    code: string
    name: string
    revenueCents: number
    expenseCents: number
    profitCents: number
  }[]
}

export interface BudgetReport {
  rows: (NamedAccount & {
    type: AccountType
    budgetCents: number
    actualCents: number
    varianceCents: number
  })[]
  budgetProfitCents: number
  actualProfitCents: number
}
