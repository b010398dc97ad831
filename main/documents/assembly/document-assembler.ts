/*
 * Turns a sale record, or a made-up sample, into an HTML page. The shop's settings decide the
 * layout first; then the seller's details, the lines and the sale's other fields are gathered and
 * handed to the builder of that layout. Branch, brand and e-invoice details are read again for
 * each page, so two prints of one sale can differ. Reads that a page can do without give undefined
 * when they fail, and the page is built without them.
 */
import { buildCafeInvoice } from '#common/documents/cafe-invoice.ts'
import type { DocumentCompany, DocumentInput } from '#common/documents/document-input.ts'
import { buildRetailInvoice } from '#common/documents/retail-invoice.ts'
import type { TemplateLayout } from '#contract/business-track.ts'
import { findRow, type Reader } from '#main/runtime/index.ts'
import { type GetBusinessTrack, resolveEffectiveTemplateLayout, type SaleRecord } from '#main/sales/index.ts'
import { branchProfiles, ONLY_ROW } from '#main/settings/tables.ts'
import { cafeLine, retailLines, taxRateLabel } from './document-lines.ts'
import { documentSale } from './document-sale.ts'
import { tableAndOrderType } from './kitchen-order.ts'
import { optionalRead } from './optional-read.ts'
import { withRegisteredSeller } from './registered-seller.ts'
import { sampleSale } from './sample-sale.ts'

export type Sheet = Pick<DocumentInput, 'format' | 'paperWidthMm' | 'direction'>

/**
 * The resolved layout is the key, so each layout that can be resolved needs an entry here.
 */
const BUILDERS = { retail: buildRetailInvoice, cafe: buildCafeInvoice }

/** The one place where a sale becomes the HTML page of its receipt or invoice. */
export class DocumentAssembler {
  readonly #db: Reader
  readonly #getBusinessTrack: GetBusinessTrack | undefined

  constructor(db: Reader, getBusinessTrack?: GetBusinessTrack) {
    this.#db = db
    this.#getBusinessTrack = getBusinessTrack
  }

  /** With the e-invoice as it is stored at this moment. */
  buildDocument(profile: DocumentCompany, sale: SaleRecord, sheet: Sheet): string {
    const db = this.#db
    const { layout, branchName, returnPolicy } = this.#shop(sale.templateLayout)
    // Done before documentSale, because the same filled-in company goes onto the page and into the
    // unsigned QR code; otherwise the two could name different sellers.
    const company = withRegisteredSeller(db, profile)
    const { direction } = sheet
    const lines =
      layout === 'retail'
        ? retailLines(db, sale.lines, direction)
        : sale.lines.map(line => cafeLine(line, direction))
    // False for a retail page, and spreading false adds no fields.
    const order = layout === 'cafe' && tableAndOrderType(db, sale.id)
    return BUILDERS[layout]({
      ...sheet,
      company,
      returnPolicy,
      sale: {
        ...documentSale(db, sale, company),
        ...order,
        branchName,
        taxRateLabel: taxRateLabel(sale.lines, direction),
        lines,
      },
    })
  }

  /** Shows the company profile as it is, without what e-invoicing would fill in. */
  buildTestPage(company: DocumentCompany, sheet: Sheet): string {
    const { layout, branchName, returnPolicy } = this.#shop(null)
    return BUILDERS[layout]({ ...sheet, company, returnPolicy, sale: { ...sampleSale(company), branchName } })
  }

  /**
   * A null saleLayout leaves the choice to the business track and the branch. The two reads are
   * guarded apart, so when one fails the other still counts.
   */
  #shop(saleLayout: TemplateLayout | null) {
    const branch = optionalRead('branch', () => findRow(this.#db, branchProfiles, ONLY_ROW))
    const track = optionalRead('track', () => this.#getBusinessTrack?.())
    return {
      layout: resolveEffectiveTemplateLayout({ track, saleLayout, branchLayout: branch?.templateLayout }),
      branchName: branch?.name,
      returnPolicy: branch?.returnPolicy,
    }
  }
}
