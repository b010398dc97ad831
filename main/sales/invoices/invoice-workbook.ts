/*
 * Writes sales into a workbook of two sheets, one row for each document and one for each of its
 * lines. Two column tables pair a header with a function that makes the cell, and both the header
 * row and the data rows are made from them. Sales are read and written a slice at a time, in the
 * order of the given ids.
 */
import { soldNameOf } from '#common/product-display-name.ts'
import { settlementOf } from '#common/settlement.ts'
import type { SafeSaleSummary, SaleKind, SaleLineSummary } from '#contract/sale-record.ts'
import { inSlices, type Reader } from '#main/runtime/index.ts'
import { WorkbookWriter } from '#main/spreadsheets/index.ts'
import { mapSafeSale } from '../records/safe-sale.ts'
import { requireSale } from '../records/sale-record.ts'
import { eInvoiceStateOf } from './e-invoice-state.ts'

/**
 * The 5000 ids of a full export make 100 slices, so the sales needn't all be read before the first
 * rows are written.
 */
const DOCUMENTS_AT_ONCE = 50

const KIND_LABELS: Readonly<Record<SaleKind, string>> = { sale: 'بيع', return: 'مرتجع', debit: 'إشعار مدين' }
const WITHOUT_E_INVOICE = 'محلية فقط'

/**
 * `Subject` is the argument list of `cell`; a document's cell gets the reader too, a line's cell
 * gets its sale.
 */
type Column<Subject extends unknown[]> = readonly [
  header: string,
  cell: (...subject: Subject) => string | number,
]

const INVOICE_COLUMNS: readonly Column<[SafeSaleSummary, Reader]>[] = [
  ['رقم الفاتورة', sale => sale.invoiceNumber ?? ''],
  ['التاريخ', sale => sale.completedAt ?? ''],
  ['النوع', sale => KIND_LABELS[sale.kind]],
  ['نقدي/آجل', sale => (sale.saleType === 'credit' ? 'آجل' : 'نقدي')],
  ['العميل', sale => sale.customer?.name ?? ''],
  ['الكاشير', sale => sale.cashier.displayName],
  ['المجموع الفرعي', sale => sale.subtotal],
  ['الخصم', sale => sale.discount],
  ['الضريبة', sale => sale.tax],
  ['الإجمالي', sale => sale.total],
  ['المدفوع', sale => settlementOf(sale).received],
  ['على الحساب', sale => settlementOf(sale).onAccount],
  ['الباقي', sale => sale.change],
  ['حالة ZATCA', (sale, db) => eInvoiceState(db, sale.id)],
]

const LINE_COLUMNS: readonly Column<[SaleLineSummary, SafeSaleSummary]>[] = [
  ['رقم الفاتورة', (_, sale) => sale.invoiceNumber ?? ''],
  ['الصنف', line => soldNameOf(line, 'rtl')],
  ['الرمز', line => line.productSku],
  ['الكمية', line => line.quantity],
  ['سعر الوحدة', line => line.unitPrice],
  ['نسبة الضريبة %', line => line.taxRate],
  ['إجمالي السطر', line => line.lineTotal],
]

function eInvoiceState(db: Reader, saleId: string): string {
  const eInvoice = eInvoiceStateOf(db, saleId)
  if (!eInvoice) return WITHOUT_E_INVOICE
  // An empty type adds no brackets: `accepted` with `388` gives `accepted (388)`, `failed` with an
  // empty type gives `failed`.
  return eInvoice.invoiceType ? `${eInvoice.status} (${eInvoice.invoiceType})` : eInvoice.status
}

/** The documents on one sheet and their lines on another, as Base64. */
export async function writeInvoiceWorkbook(db: Reader, saleIds: readonly string[]): Promise<string> {
  // The writer is disposed of when the function ends, also when reading a sale throws.
  await using workbook = new WorkbookWriter()
  const invoices = await workbook.addSheet({ name: 'الفواتير' })
  const lines = await workbook.addSheet({ name: 'البنود' })
  await invoices.addRows([INVOICE_COLUMNS.map(([header]) => header)])
  await lines.addRows([LINE_COLUMNS.map(([header]) => header)])
  for await (const ids of inSlices(saleIds, DOCUMENTS_AT_ONCE)) {
    const sales = ids.map(id => mapSafeSale(requireSale(db, id)))
    await invoices.addRows(sales.map(sale => INVOICE_COLUMNS.map(([, cell]) => cell(sale, db))))
    // A sale's lines stay together and repeat its invoice number, which links them to the first
    // sheet.
    await lines.addRows(
      sales.flatMap(sale => sale.lines.map(line => LINE_COLUMNS.map(([, cell]) => cell(line, sale)))),
    )
  }
  return await workbook.toBase64()
}
