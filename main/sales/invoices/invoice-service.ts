/*
 * Answers the invoice requests in two steps: a query becomes a filter, which finds ids in order,
 * and each id is then read as a full sale. The list, the workbook and the ids for printing share
 * that filter, so they agree on what matches and differ in how many they take.
 */
import type {
  EInvoiceState,
  SaleInvoiceExportResult,
  SaleInvoiceListQuery,
  SaleInvoiceListResult,
} from '#contract/sales.ts'
import { isoNow, type Reader, rowsOfPage } from '#main/runtime/index.ts'
import { WORKBOOK_MIME_TYPE } from '#main/spreadsheets/index.ts'
import { mapSafeSale } from '../records/safe-sale.ts'
import { requireSale } from '../records/sale-record.ts'
import { eInvoiceStateOf } from './e-invoice-state.ts'
import { findInvoiceIds, findInvoicePage } from './find-invoices.ts'
import { buildInvoiceFilter } from './invoice-filter.ts'
import { writeInvoiceWorkbook } from './invoice-workbook.ts'

const MAX_EXPORTED = 5000

/** Completed sales, credit notes and debit notes in one list, newest first. */
export class InvoiceService {
  readonly #db: Reader

  constructor(db: Reader) {
    this.#db = db
  }

  async listInvoices(query: SaleInvoiceListQuery): Promise<SaleInvoiceListResult> {
    const db = this.#db
    // `total` counts all matches, while `ids` holds one page of them.
    const { ids, total } = await findInvoicePage(db, buildInvoiceFilter(db, query), rowsOfPage(query))
    const items = ids.map(id => mapSafeSale(requireSale(db, id)))
    return { items, total, page: query.page, pageSize: query.pageSize }
  }

  /** Documents without an e-invoice are left out. */
  eInvoiceStates(saleIds: readonly string[]): EInvoiceState[] {
    // The empty array vanishes in `flatMap`, so the answer can be shorter than `saleIds`: match it
    // by `saleId`, not by position.
    return saleIds.flatMap(id => eInvoiceStateOf(this.#db, id) ?? [])
  }

  /** The newest matches, whatever page the query names. */
  async exportInvoices(query: SaleInvoiceListQuery): Promise<SaleInvoiceExportResult> {
    const db = this.#db
    const ids = await findInvoiceIds(db, buildInvoiceFilter(db, query), { most: MAX_EXPORTED })
    return {
      fileName: `invoices-${isoNow().slice(0, 10)}.xlsx`,
      mimeType: WORKBOOK_MIME_TYPE,
      dataBase64: await writeInvoiceWorkbook(db, ids),
      rowCount: ids.length,
    }
  }

  /** Every match, for printing many invoices into one PDF. */
  listInvoiceExportIds(query: SaleInvoiceListQuery): Promise<string[]> {
    // Without `most` nothing is cut off. Documents completed at the same moment come by descending
    // id here, not by `seq`.
    return findInvoiceIds(this.#db, buildInvoiceFilter(this.#db, query), { tieBreaker: 'id' })
  }
}
