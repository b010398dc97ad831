import { and, eq, or } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { ReturnableSaleSummary, ReturnSearchQuery } from '#contract/returns.ts'
import type {
  CreateDebitNoteInput,
  CreateSaleReturnInput,
  QuoteSaleReturnInput,
  SaleReturnQuote,
} from '#contract/sale-corrections.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import { contains, type Db, type Tx } from '#main/runtime/index.ts'
import { findInvoiceIds } from '../invoices/find-invoices.ts'
import { customerNameContains } from '../invoices/invoice-filter.ts'
import type { EInvoiceHandOff } from '../records/e-invoice-hand-off.ts'
import { writeNumberedDocument } from '../records/numbered-document.ts'
import { mapSafeSale } from '../records/safe-sale.ts'
import { requireSale, type SaleRecord } from '../records/sale-record.ts'
import { sales } from '../tables.ts'
import { checkDebitNote } from './check-debit-note.ts'
import { checkReturn } from './check-return.ts'
import { type Note, writeNote } from './note.ts'
import { quoteReturn } from './quote-return.ts'

/** A completed sale never changes: a credit note or a debit note that points to it corrects it. */
export class CorrectionService {
  readonly #db: Db
  readonly #handOff: EInvoiceHandOff

  constructor(db: Db, handOff: EInvoiceHandOff) {
    this.#db = db
    this.#handOff = handOff
  }

  /** Writes nothing; a return's checks ask for a transaction. */
  quoteReturn(input: QuoteSaleReturnInput, actor: AuthenticatedUser): SaleReturnQuote {
    return this.#db.transaction(tx => quoteReturn(tx, input, actor))
  }

  createReturn(input: CreateSaleReturnInput, actor: AuthenticatedUser): SafeSaleSummary {
    return this.#issue('return', tx => checkReturn(tx, input, actor))
  }

  createDebitNote(input: CreateDebitNoteInput, actor: AuthenticatedUser): SafeSaleSummary {
    return this.#issue('debit', tx => checkDebitNote(tx, input, actor))
  }

  /** The newest sales whose number or customer's name contains the search, even those returned in full. */
  async searchReturnable({ search, limit }: ReturnSearchQuery): Promise<ReturnableSaleSummary[]> {
    const isFound = search
      ? or(contains(sales.invoiceNumber, search), customerNameContains(this.#db, search))
      : undefined
    const ids = await findInvoiceIds(
      this.#db,
      { condition: and(eq(sales.kind, 'sale'), isFound) },
      { most: limit },
    )
    return ids.map(id => {
      const { invoiceNumber, saleType, customer, total, completedAt } = mapSafeSale(requireSale(this.#db, id))
      return { id, invoiceNumber, saleType, customer, total, completedAt }
    })
  }

  #issue(kind: Note['kind'], check: (tx: Tx) => Note): SafeSaleSummary {
    return this.#answerWith(writeNumberedDocument(this.#db, { kind, check, write: writeNote }))
  }

  /** The process may have ended after the note was written, and before it was handed to e-invoicing. */
  issueAgain(id: string): SafeSaleSummary {
    return this.#answerWith(requireSale(this.#db, id))
  }

  #answerWith(note: SaleRecord): SafeSaleSummary {
    void this.#handOff(note.id)
    return mapSafeSale(note)
  }
}
