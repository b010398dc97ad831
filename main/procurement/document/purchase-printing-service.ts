/*
 * Turns a purchase id into a finished document and either returns it for preview or sends it to
 * the printer. Both ways share one private step that loads the purchase, the company and the print
 * settings and builds the HTML, so a print matches its preview as long as the data and the format
 * are the same. Printing then adds an audit record.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import type {
  PurchasePreviewInput,
  PurchasePreviewResult,
  PurchasePrintInput,
  PurchasePrintResult,
} from '#contract/purchase-documents.ts'
import { recordChange } from '#main/access/index.ts'
import { type PrintRunner, requireCompanyRecord } from '#main/documents/index.ts'
import { printSettings } from '#main/documents/tables.ts'
import { type Db, findRow } from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import type { PurchaseService } from '../purchases/purchase-service.ts'
import { buildPurchaseReceiptHtml } from './purchase-document.ts'

/**
 * Used when the settings row is missing. It is also handed to the print runner, so it needs the
 * printer names and copies too.
 */
const WITHOUT_SETTINGS = {
  defaultFormat: 'thermal',
  thermalPaperWidthMm: 80,
  copies: 1,
  thermalPrinterName: null,
  a4PrinterName: null,
} as const

/** Shows and prints the document of a purchase or of its return, always in Arabic. */
export class PurchasePrintingService {
  readonly #db: Db
  readonly #purchases: PurchaseService
  readonly #runner: PrintRunner

  constructor(db: Db, purchases: PurchaseService, runner: PrintRunner) {
    this.#db = db
    this.#purchases = purchases
    this.#runner = runner
  }

  async preview(input: PurchasePreviewInput): Promise<PurchasePreviewResult> {
    const { html, format } = await this.#document(input)
    return { html, format }
  }

  async print(input: PurchasePrintInput, actor: AuthenticatedUser): Promise<PurchasePrintResult> {
    const { html, format, settings } = await this.#document(input)
    const { purchaseId: entityId, copies = settings.copies } = input
    // This must finish before the audit record is written: a failed print rejects here, and
    // nothing is recorded.
    const printerName = await this.#runner.printHtmlDocument(html, format, { ...settings, copies })
    const newValue = { format, copies }
    this.#db.transaction(tx =>
      recordChange(tx, { actor, action: 'purchase.print', entity: 'Purchase', entityId, newValue }),
    )
    return { ok: true, printerName, format, copies }
  }

  /**
   * The purchase is fetched first, so an unknown id or a refusal ends the request before the
   * company is required.
   */
  async #document(input: PurchasePreviewInput) {
    const purchase = await this.#purchases.get(input.purchaseId)
    const company = requireCompanyRecord(this.#db)
    const settings = findRow(this.#db, printSettings, ONLY_ROW) ?? WITHOUT_SETTINGS
    // The default applies only when the request leaves the format out. The roll width is passed on
    // for A4 as well, where the builder doesn't use it.
    const { format = settings.defaultFormat } = input
    const paperWidthMm = settings.thermalPaperWidthMm
    return { settings, format, html: buildPurchaseReceiptHtml({ company, purchase, format, paperWidthMm }) }
  }
}
