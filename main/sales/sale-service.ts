/*
 * Completes sales and reads them back. A completion is checked and written synchronously under a
 * new invoice number, and only then handed to e-invoicing, so the hand-off always finds a stored
 * sale. Both ways to complete end in the same private method, which builds the answer, so
 * repeating one gives the same kind of result without writing a second sale. The object keeps no
 * state between calls.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import type { BusinessTrack, TemplateLayout } from '#contract/business-track.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import type { CompleteSaleInput, SaleCompleteResult } from '#contract/sales.ts'
import { type Db, findRow, type Reader, waitAtMost } from '#main/runtime/index.ts'
import { branchProfiles, ONLY_ROW } from '#main/settings/tables.ts'
import { checkSale, type PlatformCompletion } from './completion/check-sale.ts'
import { describeSalePersistenceFailure } from './completion/persistence-failure.ts'
import { formatReceiptText } from './completion/receipt-text.ts'
import { writeSale } from './completion/write-sale.ts'
import type { EInvoiceHandOff } from './records/e-invoice-hand-off.ts'
import { writeNumberedDocument } from './records/numbered-document.ts'
import { mapSafeSale } from './records/safe-sale.ts'
import { requireSale, type SaleRecord } from './records/sale-record.ts'
import { resolveEffectiveTemplateLayout } from './records/template-layout.ts'

/** A standard invoice should be cleared by the tax authority before the buyer gets it. */
const CLEARANCE_WAIT_MS = 15_000

export type GetBusinessTrack = () => BusinessTrack | undefined

export class SaleService {
  readonly #db: Db
  readonly #handOff: EInvoiceHandOff
  readonly #getBusinessTrack: GetBusinessTrack | undefined

  constructor(db: Db, handOff: EInvoiceHandOff, getBusinessTrack?: GetBusinessTrack) {
    this.#db = db
    this.#handOff = handOff
    this.#getBusinessTrack = getBusinessTrack
  }

  get(id: string): SafeSaleSummary {
    return mapSafeSale(requireSale(this.#db, id))
  }

  /** Turns a cart, or the ticket that `saleId` names, into a numbered sale. */
  async complete(
    input: CompleteSaleInput,
    actor: AuthenticatedUser,
    platform?: PlatformCompletion,
  ): Promise<SaleCompleteResult> {
    const request = { input, actor, platform }
    // What `check` returns is passed on to `write`, and its shift also helps to describe a failure
    // to store the sale.
    const sale = writeNumberedDocument(this.#db, {
      kind: 'sale',
      check: tx => checkSale(tx, request),
      // Later spreads win: what the check worked out replaces a field of the same name in the
      // request. The layout is read through the same `tx`.
      write: (tx, checked, invoiceNumber) =>
        writeSale(tx, { ...request, ...checked, invoiceNumber, templateLayout: this.#templateLayout(tx) }),
      describeFailure: (failure, { shiftId }) => describeSalePersistenceFailure(failure, request, shiftId),
    })
    return this.#answerWith(sale)
  }

  /** The process may have ended after the sale was written, and before it was handed to e-invoicing. */
  completeAgain(id: string): Promise<SaleCompleteResult> {
    return this.#answerWith(requireSale(this.#db, id))
  }

  /**
   * The hand-off starts for both kinds of invoice, but only a standard one holds up the answer,
   * for 15 seconds at most. The outcome isn't used: the answer is built from the sale as it was
   * before the hand-off.
   */
  async #answerWith(sale: SaleRecord): Promise<SaleCompleteResult> {
    const eInvoice = this.#handOff(sale.id)
    if (sale.invoiceKind === 'standard') await waitAtMost(CLEARANCE_WAIT_MS, eInvoice)
    return { sale: mapSafeSale(sale), receiptText: formatReceiptText(sale) }
  }

  /**
   * The business track is asked for at each sale, so a change applies from the next one. Both
   * inputs may be undefined.
   */
  #templateLayout(db: Reader): TemplateLayout {
    return resolveEffectiveTemplateLayout({
      track: this.#getBusinessTrack?.(),
      branchLayout: findRow(db, branchProfiles, ONLY_ROW)?.templateLayout,
    })
  }
}
