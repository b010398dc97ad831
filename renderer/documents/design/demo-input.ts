/*
 * Turns the state of the design panel into the input that a document builder takes. Typed lines
 * are first brought into a valid range and priced, then totalled, and the totals feed both the
 * sale and its QR code, so the two can't disagree. The profile and the edits are only read.
 * Drawing the QR image is left to the caller's function.
 */
import type { DocumentCompany, DocumentInput, DocumentLine } from '#common/documents/document-input.ts'
import { calculateInvoiceTotals } from '#common/invoice-preview-totals.ts'
import type { Direction } from '#common/label.ts'
import { STANDARD_VAT_BPS } from '#common/vat.ts'
import { demoQrPayload } from './demo-qr.ts'
import type { Design } from './designs.ts'
import { mergeCompany, type PreviewEdits, type PreviewLine } from './preview-edits.ts'

export interface Demo {
  readonly design: Design
  readonly profile: DocumentCompany
  readonly edits: PreviewEdits
  readonly direction: Direction
}

/** The demo sale as a document builder takes it. Throws when its QR code can't be made. */
export function buildDemoInput(demo: Demo, drawQr: (payload: string) => string): DocumentInput {
  // The company is merged before the QR code is made, because the code names the seller as edited.
  // Buyer number, CR number and address enter the sale only for a standard invoice, even when they
  // were typed earlier.
  const { design, edits, direction } = demo
  const company = mergeCompany(demo.profile, edits)
  const lines = edits.lines.map(line => demoLine(line, design.blankLineName))
  const totals = calculateInvoiceTotals({ lines })
  return {
    company,
    direction,
    format: design.format,
    paperWidthMm: 80,
    returnPolicy: design.returnPolicy,
    sale: {
      ...design.sale,
      ...totals,
      ...(edits.invoiceKind === 'standard' && {
        customerVatNumber: edits.buyerVat.trim(),
        customerCrNumber: edits.buyerCr.trim(),
        customerAddress: edits.buyerAddress.trim(),
      }),
      docKind: 'sale',
      invoiceKind: edits.invoiceKind,
      cashierName: 'موظف تجريبي',
      customerName: edits.buyerName.trim(),
      tableNumber: edits.tableNumber?.trim(),
      orderType: edits.orderType,
      paymentMethod: edits.paymentMethod,
      taxRateLabel: 'الضريبة 15%',
      amountPaid: totals.total,
      change: 0,
      qrDataUrl: drawQr(demoQrPayload(company, { ...design.sale, ...totals })),
      lines,
    },
  }
}

/**
 * Prices one line: 2 × 50 gives 100 net and, with 15% VAT, a `lineTotal` of 115. For 1 × 1.005 the
 * product comes to 100.49999999999999 cents; 15 digits make it 100.5, which rounds to 101, so
 * 1.01.
 */
function demoLine(
  line: PreviewLine,
  blankName: string,
): DocumentLine & { netAmount: number; taxRateBps: number } {
  // Whole pieces, at least one: 2.7 counts as 2, 0 and an unreadable number as 1.
  const quantity = Number.isFinite(line.quantity) ? Math.max(1, Math.floor(line.quantity)) : 1
  const unitPrice = Number.isFinite(line.unitPrice) ? Math.max(0, line.unitPrice) : 0
  // 15 digits drop the binary noise, so that a half rounds up; `toCents` would refuse a huge typed amount
  const netAmount = Math.round(Number((unitPrice * quantity * 100).toPrecision(15))) / 100
  const taxed = { netAmount, taxRateBps: STANDARD_VAT_BPS }
  return {
    ...taxed,
    productName: line.productName.trim() || blankName,
    productSku: line.productSku.trim() || '—',
    quantity,
    unitPrice,
    discount: 0,
    lineTotal: calculateInvoiceTotals({ lines: [taxed] }).total,
    modifiers: [],
  }
}
