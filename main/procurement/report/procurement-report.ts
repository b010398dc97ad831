/*
 * Builds the tables of the procurement report from batches of documents. Each batch is read in
 * full and added to the summary and the sections, with a pause after it. Payments and ledger
 * entries are gathered until the end, because their order runs across documents. The batches are
 * read at different moments, so they agree with each other just as far as `db` shows one state
 * during the whole build.
 */
import { setImmediate } from 'node:timers/promises'
import type { ProcurementReportQuery } from '#contract/purchase-documents.ts'
import type { ExportSection, TableExportInput } from '#contract/table-export.ts'
import { inSlices, localDayText, type Reader } from '#main/runtime/index.ts'
import type { LedgerEntry, ProcurementLedger } from '../ledger.ts'
import {
  DOCUMENT_COLUMNS,
  JOURNAL_COLUMNS,
  LINE_COLUMNS,
  PAYMENT_COLUMNS,
  RETURN_COLUMNS,
  type ReportedLine,
  type ReportedPayment,
  SUPPLIER_COLUMNS,
  TAX_COLUMNS,
} from './report-columns.ts'
import { ReportSection } from './report-section.ts'
import { ReportSummary } from './report-summary.ts'
import { entryNumberOf, type ReportedDocument, readReportedDocuments } from './reported-document.ts'
import { selectDocuments } from './select-documents.ts'

const NOTE =
  'المرتجعات سالبة؛ أرصدة الفواتير تشمل المرتجعات المرتبطة حتى الآن. المدفوع يشمل ما سُدد من حساب المورد. ترشيح صنف يعرض مستنداته كاملة.'
/**
 * Payments or entries added to a section in one go.
 */
const WRITTEN_AT_ONCE = 500

/** The purchases and returns of a period, or one of them, as tables for an auditor. Other requests run meanwhile. */
export async function buildProcurementReport(
  db: Reader,
  query: ProcurementReportQuery,
  ledger: ProcurementLedger,
): Promise<Omit<TableExportInput, 'format'>> {
  const summary = new ReportSummary()
  const documents = new ReportSection('الفواتير', DOCUMENT_COLUMNS)
  const lines = new ReportSection('الأصناف', LINE_COLUMNS)
  const suppliers = new ReportSection('الموردون', SUPPLIER_COLUMNS)
  const returns = new ReportSection('المرتجعات', RETURN_COLUMNS)
  const tax = new ReportSection('الضريبة', TAX_COLUMNS)
  const payments: ReportedPayment[] = []
  const entries: LedgerEntry[] = []

  for (const ids of await selectDocuments(db, query)) {
    // The payment status is applied here, after the ids are chosen, so a batch may come out
    // smaller than its list of ids.
    const batch = readReportedDocuments(db, ids, query.paymentStatus, ledger)
    for (const section of [documents, suppliers, tax]) section.add(batch)
    returns.add(batch.filter(({ kind }) => kind === 'return'))
    for (const document of batch) {
      summary.add(document)
      lines.add(linesOf(document))
      payments.push(...paymentsOf(document))
      entries.push(...document.entries)
    }
    // Lets waiting requests run before the next batch; without it a long report would hold the
    // thread.
    await setImmediate()
  }

  const { purchaseId, from, to } = query
  return {
    title: purchaseId ? 'فاتورة مشتريات — التفاصيل والمراجعة' : 'تقرير المشتريات والموردين',
    // one document is reported whatever the period, so none is named
    subtitle: purchaseId ? NOTE : `${localDayText(from)} — ${localDayText(to)} · ${NOTE}`,
    fileName: purchaseId ? `purchase-${purchaseId}` : 'procurement-report',
    direction: 'rtl',
    sections: [
      summary.finish(),
      documents.finish(),
      lines.finish(),
      suppliers.finish(),
      await paymentsSection(payments),
      returns.finish(),
      tax.finish(),
      await journalSection(entries),
    ],
  }
}

/**
 * Book values are matched to lines by position, so both lists must keep the same order.
 */
const linesOf = ({ lines, invoiceNumber, sign, bookValues }: ReportedDocument): ReportedLine[] =>
  lines.map((line, index) => ({ line, invoiceNumber, sign, bookValueCents: bookValues[index] ?? null }))

/**
 * The entry looked up is that of the payment, not of its document.
 */
const paymentsOf = (document: ReportedDocument): ReportedPayment[] =>
  document.payments.map(payment => ({
    ...payment,
    invoiceNumber: document.invoiceNumber,
    entryNumber: entryNumberOf(document, payment.id),
  }))

async function paymentsSection(payments: ReportedPayment[]): Promise<ExportSection> {
  const section = new ReportSection('المدفوعات', PAYMENT_COLUMNS)
  // By time, then by `seq`, so payments of the same moment keep a fixed order. Stored times
  // compare as text.
  payments.sort((a, b) => (a.createdAt === b.createdAt ? a.seq - b.seq : a.createdAt < b.createdAt ? -1 : 1))
  for await (const slice of inSlices(payments, WRITTEN_AT_ONCE)) section.add(slice)
  return section.finish()
}

async function journalSection(entries: LedgerEntry[]): Promise<ExportSection> {
  const section = new ReportSection('القيود', JOURNAL_COLUMNS)
  entries.sort((a, b) => a.number - b.number)
  // Slices count entries, not rows: an entry with two lines gives two rows, each with the entry
  // beside it.
  for await (const slice of inSlices(entries, WRITTEN_AT_ONCE))
    section.add(slice.flatMap(entry => entry.lines.map(line => ({ entry, line }))))
  return section.finish()
}
