/*
 * Records purchases and purchase returns, and answers questions about them. Both kinds of writing
 * follow one path: check the user, fingerprint the request, look for a document that the same
 * request has already written, and otherwise write the document and post it to the ledger in one
 * transaction. The answer is then read back from the database, so a repeated request gets the
 * document in its present state. Reading goes through the same summary, or straight to the list
 * and report queries.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import type {
  CompletePurchaseInput,
  CreatePurchaseReturnInput,
  PurchaseCompleteResult,
  PurchaseListQuery,
  PurchaseListResult,
  PurchaseReportSummary,
  SafePurchaseSummary,
} from '#contract/purchases.ts'
import { users } from '#main/access/tables.ts'
import { type Db, findRow, type Reader, type Tx } from '#main/runtime/index.ts'
import { attachmentRecords } from '../attachments/attachment-records.ts'
import type { ProcurementLedger } from '../ledger.ts'
import { offeredPrices } from './offered-prices.ts'
import { pricePurchase } from './price-purchase.ts'
import { purchaseFigures } from './purchase-figures.ts'
import { listPurchases } from './purchase-list.ts'
import { nextPurchaseNumber } from './purchase-number.ts'
import { requirePurchase } from './purchase-record.ts'
import { formatPurchaseReceiptText } from './receipt-text.ts'
import { identityOf, type RequestIdentity, replayedDocumentId } from './request-replay.ts'
import { mapSafePurchase } from './safe-purchase.ts'
import { resolveSupplier } from './supplier-terms.ts'
import { writePurchase } from './write-purchase.ts'
import { writeReturn } from './write-return.ts'

/** Purchases and purchase returns. A document is written once, whole, and never edited or deleted. */
export class PurchaseService {
  readonly #db: Db
  readonly #ledger: ProcurementLedger

  constructor(db: Db, ledger: ProcurementLedger) {
    this.#db = db
    this.#ledger = ledger
  }

  async complete(input: CompletePurchaseInput, actor: AuthenticatedUser): Promise<PurchaseCompleteResult> {
    // Comes before the replay check, so a user without a row is refused even when the request has
    // been written already.
    assertStoredUser(this.#db, actor)
    const identity = await identityOf(input)
    // `#buy` runs only when no document has this key; a key stored with another hash throws before
    // that.
    const id = replayedDocumentId(this.#db, 'purchase', identity) ?? (await this.#buy(input, identity, actor))
    const purchase = this.#summaryOf(id)
    return { purchase, receiptText: formatPurchaseReceiptText(purchase) }
  }

  async createReturn(
    input: CreatePurchaseReturnInput,
    actor: AuthenticatedUser,
  ): Promise<SafePurchaseSummary> {
    assertStoredUser(this.#db, actor)
    const identity = await identityOf(input)
    const invoiceNumber = nextPurchaseNumber(this.#db, 'return')
    const id =
      replayedDocumentId(this.#db, 'return', identity) ??
      this.#writeAndPost(tx => writeReturn(tx, { input, identity, actor, invoiceNumber }))
    return this.#summaryOf(id)
  }

  list(query: PurchaseListQuery): PurchaseListResult {
    return listPurchases(this.#db, query)
  }

  /** With the number of its journal entry. */
  async get(id: string): Promise<SafePurchaseSummary> {
    // Read first, so that an unknown id fails before the ledger does any work.
    const purchase = this.#summaryOf(id)
    // Has to finish before the entries are read, or an entry that is still pending would be
    // missing from the answer.
    await this.#ledger.postPending({ full: false })
    const sourceType = purchase.kind === 'return' ? 'purchase_return' : 'purchase'
    const [entry] = this.#ledger.entriesOf(this.#db, sourceType, [id])
    return { ...purchase, accountingEntryNumber: entry?.number ?? null }
  }

  offeredPrices(productIds: readonly string[]): Record<string, number> {
    return offeredPrices(this.#db, productIds)
  }

  report(): PurchaseReportSummary {
    return purchaseFigures(this.#db)
  }

  /**
   * Waits only for the attachments. Everything after that is synchronous, and an `await` added
   * further down would let a second request with the same key slip in between the check and the
   * write.
   */
  async #buy(input: CompletePurchaseInput, identity: RequestIdentity, actor: AuthenticatedUser) {
    const db = this.#db
    const files = await attachmentRecords(input.attachments)
    // the same request may have been written during that wait; from here on no other request runs
    const replayedId = replayedDocumentId(db, 'purchase', identity)
    if (replayedId) return replayedId
    const supplier = resolveSupplier(db, input)
    const priced = pricePurchase(db, input, supplier.profile)
    // Comes after the supplier and the prices, so an error from either is thrown before a number
    // is drawn.
    const invoiceNumber = nextPurchaseNumber(db, 'purchase')
    return this.#writeAndPost(tx =>
      writePurchase(tx, { input, identity, actor, invoiceNumber, supplier, priced, files }),
    )
  }

  /**
   * `write` returns the id of the new document and must be synchronous. If the ledger throws, the
   * transaction takes the document back as well, so none is stored without its posting.
   */
  #writeAndPost(write: (tx: Tx) => string): string {
    return this.#db.transaction(tx => {
      const id = write(tx)
      this.#ledger.postProcurementTx(tx, id)
      return id
    })
  }

  #summaryOf(id: string): SafePurchaseSummary {
    return mapSafePurchase(requirePurchase(this.#db, id))
  }
}

/** The system user, who acts while nobody has an account, has no row that a document could name. */
function assertStoredUser(db: Reader, { id }: AuthenticatedUser): void {
  if (!findRow(db, users, id)) throw refusal(procurementMessages.purchaseWithoutUser)
}
