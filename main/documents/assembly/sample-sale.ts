/*
 * Makes up a fixed cash sale for the test page without reading any stored sale, so it needs
 * nothing to have been sold.
 */
import type { DocumentCompany, DocumentSale } from '#common/documents/document-input.ts'
import { isoNow } from '#main/runtime/index.ts'
import { buildUnsignedQrDataUrl } from './qr-image.ts'

/** The sale of a test print. */
export function sampleSale(company: DocumentCompany): DocumentSale {
  // The amounts have to agree: 2 × 50 is 100, and 15 tax makes 115. The same time, total and tax
  // go into the QR code and onto the page.
  const [timestamp, total, tax] = [isoNow(), 115, 15]
  return {
    invoiceNumber: 'INV-000001',
    completedAt: timestamp,
    cashierName: 'Test Cashier',
    paymentMethod: 'cash',
    invoiceKind: 'simplified',
    docKind: 'sale',
    qrDataUrl: buildUnsignedQrDataUrl(company, { timestamp, total, tax }),
    subtotal: 100,
    discount: 0,
    taxableAmount: 100,
    tax,
    taxRateLabel: 'Tax 15%',
    total,
    amountPaid: total,
    change: 0,
    lines: [
      {
        productName: 'Sample Item',
        productSku: 'SKU-1',
        quantity: 2,
        unitPrice: 50,
        discount: 0,
        taxRateBps: 1500,
        lineTotal: total,
        modifiers: [],
      },
    ],
  }
}
