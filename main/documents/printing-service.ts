/*
 * Turns completed sales into HTML documents and hands them to the print runner for paper or PDF,
 * or returns them as a preview. Single documents share one path: load the company, settings and
 * sale, wait for the signed QR code, then build the page. The export of many invoices has its own
 * path, which streams the pages into one bundle. Audit records are written after the runner has
 * returned, so a job that throws leaves none.
 */
import type { DocumentCompany } from '#common/documents/document-input.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import { printingMessages } from '#contract/messages/printing-messages.ts'
import type {
  ExportInvoicePdfInput,
  ExportInvoicePdfResult,
  ExportPreviewPdfInput,
  PrintReceiptInput,
  PrintReceiptResult,
  ReceiptPreviewInput,
  ReceiptPreviewResult,
  TestPrintInput,
} from '#contract/printing.ts'
import { type Change, recordChange } from '#main/access/index.ts'
import { type Db, inSlices, isoNow } from '#main/runtime/index.ts'
import type { DocumentAssembler, Sheet } from './assembly/document-assembler.ts'
import { loadCompletedSale } from './assembly/document-sale.ts'
import { waitForSignedQr } from './assembly/e-invoice.ts'
import { requireCompanyRecord, requireSettingsRecord } from './configuration/records.ts'
import { buildInvoiceBundle, shareLogo } from './output/invoice-bundle.ts'
import type { PrintRunner } from './output/print-runner.ts'

/** The browser lays the whole PDF out at once, and takes 2 to 3 MB of the till's memory for each invoice. */
const MAX_IN_ONE_PDF = 1000
/**
 * Fixed for the whole bundle, so the shop's default format and paper width play no part in it.
 */
const BUNDLE_SHEET: Sheet = { format: 'a4', paperWidthMm: 80, direction: 'rtl' }

/** Shows, prints and saves the documents of completed sales. */
export class PrintingService {
  readonly #db: Db
  readonly #assembler: DocumentAssembler
  readonly #runner: PrintRunner
  /**
   * Handed on as a function, not as an answer taken at construction. Without the argument it says
   * yes.
   */
  readonly #canSignEInvoices: () => boolean

  constructor(
    db: Db,
    assembler: DocumentAssembler,
    runner: PrintRunner,
    canSignEInvoices: () => boolean = () => true,
  ) {
    this.#db = db
    this.#assembler = assembler
    this.#runner = runner
    this.#canSignEInvoices = canSignEInvoices
  }

  async previewReceipt(input: ReceiptPreviewInput): Promise<ReceiptPreviewResult> {
    const { sale, format, html } = await this.#document(input)
    return { saleId: sale.id, format, html }
  }

  async printReceipt(input: PrintReceiptInput, actor: AuthenticatedUser): Promise<PrintReceiptResult> {
    const { sale, format, html, settings } = await this.#document(input)
    // Null means that the settings name no printer for this format; the result and the audit
    // record then carry null too.
    const printerName = await this.#runner.printHtmlDocument(html, format, settings)
    const newValue = { format, printerName, copies: settings.copies }
    this.#audit({ actor, action: 'printing.receipt.print', entity: 'Sale', entityId: sale.id, newValue })
    return { ok: true, ...newValue }
  }

  async testPrint(input: TestPrintInput, actor: AuthenticatedUser): Promise<void> {
    const company = requireCompanyRecord(this.#db)
    const settings = requireSettingsRecord(this.#db)
    const { format = settings.defaultFormat } = input
    const html = this.#assembler.buildTestPage(company, {
      format,
      paperWidthMm: settings.thermalPaperWidthMm,
    })
    // A test prints one sheet, whatever number of copies the settings hold.
    const printerName = await this.#runner.printHtmlDocument(html, format, { ...settings, copies: 1 })
    const newValue = { format, printerName }
    this.#audit({ actor, action: 'printing.test', entity: 'PrintSettings', entityId: settings.id, newValue })
  }

  async exportInvoicePdf(
    { saleId, format = 'a4' }: ExportInvoicePdfInput,
    actor: AuthenticatedUser,
  ): Promise<ExportInvoicePdfResult> {
    const { sale, html } = await this.#document({ saleId, format, direction: 'rtl' })
    // Each run of other characters becomes one dash, so `INV/7 #2` gives `invoice-INV-7-2.pdf`. A
    // sale without an invoice number uses its id.
    const number = (sale.invoiceNumber ?? sale.id).replace(/[^A-Za-z0-9_-]+/g, '-')
    const filePath = await this.#runner.exportHtmlToPdf(html, `invoice-${number}.pdf`)
    const newValue = { format, filePath }
    this.#audit({ actor, action: 'printing.receipt.export-pdf', entity: 'Sale', entityId: sale.id, newValue })
    return { ok: true, filePath }
  }

  /** Builds nothing before a file is chosen, then one document at a time, and waits for no QR code. */
  async exportInvoicesPdf(
    saleIds: readonly string[],
    actor: AuthenticatedUser,
  ): Promise<ExportInvoicePdfResult> {
    const count = saleIds.length
    if (count === 0) throw notFound(printingMessages.noInvoicesMatch)
    // Exactly 1000 invoices still pass; 1001 are refused, with `1,001` as the detail.
    if (count > MAX_IN_ONE_PDF)
      throw refusal(printingMessages.tooManyInvoices, { detail: count.toLocaleString('en') })
    // Needs the record with the logo, not the summary. The company that comes back has a one-pixel
    // logo if there was a real one, and `logoRule` must go into the same bundle to show the real
    // one.
    const { company, logoRule } = shareLogo(requireCompanyRecord(this.#db))
    // Both are generators, so this line runs neither. They start when the runner reads the pieces,
    // after the user has chosen a path, and a sale that fails to load then ends the export without
    // leaving a partial file.
    const bundle = buildInvoiceBundle(this.#invoiceDocuments(company, saleIds), logoRule)
    const filePath = await this.#runner.exportPiecesToPdf(bundle, `invoices-${isoNow().slice(0, 10)}.pdf`)
    // A cancelled dialog gives null, and no export is recorded.
    if (filePath)
      this.#audit({ actor, action: 'printing.invoices.export-pdf', entity: 'Sale', newValue: { count } })
    return { ok: true, filePath }
  }

  /** The sample invoice of a design panel. */
  async exportPreviewPdf(
    { html, fileName = 'retail-preview-DEMO-0001.pdf' }: ExportPreviewPdfInput,
    actor: AuthenticatedUser,
  ): Promise<ExportInvoicePdfResult> {
    // Path separators would make folders of the proposed name: `a/b.pdf` becomes `a-b.pdf`.
    const filePath = await this.#runner.exportHtmlToPdf(html, fileName.replace(/[/\\]+/g, '-'))
    const newValue = { filePath }
    this.#audit({
      actor,
      action: 'printing.preview.export-pdf',
      entity: 'InvoicePreview',
      entityId: 'demo',
      newValue,
    })
    return { ok: true, filePath }
  }

  /**
   * The common start of preview, print and single export. It returns the settings as well, because
   * printing needs the printer names and copies from the same read.
   */
  async #document(input: ReceiptPreviewInput) {
    const company = requireCompanyRecord(this.#db)
    const settings = requireSettingsRecord(this.#db)
    const sale = loadCompletedSale(this.#db, input.saleId)
    // A format in the input wins over the shop's default. The direction has no default here and
    // may reach the assembler undefined.
    const { format = settings.defaultFormat, direction } = input
    // first, so that the UUID and the clearance warning come with the signed code
    await waitForSignedQr(this.#db, sale, this.#canSignEInvoices)
    const sheet = { format, direction, paperWidthMm: settings.thermalPaperWidthMm }
    return { sale, settings, format, html: this.#assembler.buildDocument(company, sale, sheet) }
  }

  /**
   * Slices of one id: a sale is loaded and its page built only when the bundle asks for the next,
   * so the pages don't pile up in memory. The order of `saleIds` is the order in the PDF.
   */
  async *#invoiceDocuments(company: DocumentCompany, saleIds: readonly string[]): AsyncGenerator<string> {
    for await (const ids of inSlices(saleIds, 1))
      for (const id of ids)
        yield this.#assembler.buildDocument(company, loadCompletedSale(this.#db, id), BUNDLE_SHEET)
  }

  /**
   * Opens its own short transaction, so none stays open while a printer or a dialog is at work.
   */
  #audit(change: Change): void {
    this.#db.transaction(tx => recordChange(tx, change))
  }
}
