/*
 * Describes the two demo designs, retail and café, as plain data: texts, document builder, paper
 * format, sheet layout, a fixed sale and the edits to start from. `buildDemoInput` reads the sale,
 * format, return policy and blank line name from here, so code that handles a design needn't ask
 * which track it serves.
 */
import { buildCafeInvoice } from '#common/documents/cafe-invoice.ts'
import type { DocumentInput, DocumentSale } from '#common/documents/document-input.ts'
import { buildRetailInvoice } from '#common/documents/retail-invoice.ts'
import type { Label } from '#common/label.ts'
import type { BusinessTrack } from '#contract/business-track.ts'
import { designLabels } from './design-labels.ts'
import type { PreviewEdits } from './preview-edits.ts'
import { CAFE_SHEET, RETAIL_SHEET, type SheetLayout } from './sheet/sheet-layouts.ts'

/** All that differs between the store's design panel and the café's. */
export interface Design {
  readonly title: Label
  readonly sheetTitle: Label
  readonly addItem: Label
  readonly hint: Label
  /**
   * Takes the input made by `buildDemoInput` for the same design, whose `format` has to suit this
   * builder.
   */
  readonly build: (input: DocumentInput) => string
  readonly format: DocumentInput['format']
  readonly layout: SheetLayout
  /** When absent, the service proposes the retail demo's. */
  readonly pdfName?: string
  readonly returnPolicy?: string
  /**
   * The part of the sale that can't be edited. Totals, buyer and payment are put in by
   * `buildDemoInput`.
   */
  readonly sale: Pick<DocumentSale, 'invoiceNumber' | 'uuid' | 'branchName'> & {
    /**
     * Required here, since the QR code needs a time. It is fixed, so the same edits give the same
     * payload.
     */
    readonly completedAt: string
  }
  /**
   * Stands in for a product name left blank, in the document only; the edits stay blank.
   */
  readonly blankLineName: string
  /**
   * Fields left out here count as absent, not blank: without `tableNumber` and `orderType`, retail
   * gets neither the offer of a table nor the order type selector.
   */
  readonly defaultEdits: PreviewEdits
}

// The demo's own texts are Arabic in both languages, as a shop's are.
const CASH_BUYER = {
  invoiceKind: 'simplified',
  paymentMethod: 'cash',
  buyerName: 'عميل تجريبي',
  buyerVat: '',
  buyerCr: '',
  buyerAddress: '',
} as const

/**
 * Keyed by business track, so a new track doesn't compile until it has a design.
 */
export const DESIGNS: Readonly<Record<BusinessTrack, Design>> = {
  retail: {
    title: designLabels.retailTitle,
    sheetTitle: designLabels.retailSheet,
    addItem: designLabels.retailAddItem,
    hint: designLabels.retailHint,
    build: buildRetailInvoice,
    format: 'a4',
    layout: RETAIL_SHEET,
    returnPolicy: 'معاينة تجريبية — ليست فاتورة حقيقية ولا تُسجَّل في قاعدة البيانات',
    sale: {
      invoiceNumber: 'DEMO-0001',
      uuid: '00000000-0000-4000-8000-000000000001',
      completedAt: '2026-09-16T20:30:00.000Z',
      branchName: 'الفرع الرئيسي (تجريبي)',
    },
    blankLineName: 'منتج تجريبي',
    defaultEdits: {
      ...CASH_BUYER,
      lines: [{ productName: 'منتج تجريبي', productSku: 'DEMO-SKU-001', quantity: 2, unitPrice: 50 }],
    },
  },
  cafe: {
    title: designLabels.cafeTitle,
    sheetTitle: designLabels.cafeSheet,
    addItem: designLabels.cafeAddItem,
    hint: designLabels.cafeHint,
    build: buildCafeInvoice,
    format: 'thermal',
    layout: CAFE_SHEET,
    pdfName: 'cafe-preview-DEMO-CAFE-01.pdf',
    sale: {
      invoiceNumber: 'DEMO-CAFE-01',
      completedAt: '2026-09-16T20:35:00.000Z',
      branchName: 'فرع تجريبي',
    },
    blankLineName: 'صنف تجريبي',
    defaultEdits: {
      ...CASH_BUYER,
      tableNumber: 'T-12',
      orderType: 'dine-in',
      lines: [
        { productName: 'طبق مشكل', productSku: '', quantity: 2, unitPrice: 80 },
        { productName: 'عصير برتقال', productSku: '', quantity: 1, unitPrice: 20 },
      ],
    },
  },
}
