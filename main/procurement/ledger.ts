import type { Reader, Tx } from '#main/runtime/index.ts'

export type LedgerSourceType = 'purchase' | 'purchase_return' | 'supplier_payment'

export interface LedgerLine {
  readonly accountCode: string
  readonly accountNameAr: string
  /** "inventory" on the account that holds the stock's value. */
  readonly accountSystemKey: string | null
  readonly debitCents: number
  readonly creditCents: number
}

export interface LedgerEntry {
  readonly number: number
  readonly date: string
  readonly sourceType: LedgerSourceType
  readonly sourceId: string
  readonly lines: readonly LedgerLine[]
}

/**
 * All that buying needs of the books, which stand above it. Without a ledger nothing is posted, and no
 * document has an entry.
 */
export interface ProcurementLedger {
  /** Posts a purchase or return with its payments. A failure fails the document. */
  postProcurementTx(tx: Tx, purchaseId: string): void
  /** A failure fails the payment. */
  postSupplierPaymentTx(tx: Tx, paymentId: string): void
  /** Posts what is waiting, before entries are read. It never fails. */
  postPending(options: { readonly full: boolean }): Promise<unknown>
  entriesOf(db: Reader, sourceType: LedgerSourceType, sourceIds: readonly string[]): readonly LedgerEntry[]
  /** The account that holds what the shop owes its suppliers, with its Arabic name. */
  payablesAccount(db: Reader): { readonly code: string; readonly name: string } | null
}
