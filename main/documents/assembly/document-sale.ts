/*
 * Collects what a page shows of a sale besides its lines: numbers, people, amounts, invoice kind
 * and QR code. documentSale settles the invoice kind first, which can refuse the sale, then reads
 * the e-invoice and chooses between its signed QR code and one built from the seller and the
 * totals. A missing e-invoice or original invoice number doesn't stop the page. The check that a
 * sale is completed stands apart in loadCompletedSale, and documentSale doesn't repeat it.
 */
import { eq } from 'drizzle-orm'
import { computeInvoiceKind, isValidVatNumber } from '#common/buyer-vat.ts'
import { fromCents } from '#common/decimal.ts'
import type { DocumentCompany, DocumentSale } from '#common/documents/document-input.ts'
import { settlementCents } from '#common/settlement.ts'
import { refusal } from '#contract/domain-error.ts'
import { printingMessages } from '#contract/messages/printing-messages.ts'
import { isoNow, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { requireSale, type SaleRecord } from '#main/sales/index.ts'
import { sales } from '#main/sales/tables.ts'
import { readEInvoice } from './e-invoice.ts'
import { optionalRead } from './optional-read.ts'
import { buildUnsignedQrDataUrl, signedQrDataUrl } from './qr-image.ts'

export function loadCompletedSale(db: Reader, saleId: string): SaleRecord {
  const sale = requireSale(db, saleId)
  if (sale.status !== 'completed') throw refusal(printingMessages.printOnlyCompleted)
  return sale
}

/** What both layouts show of a sale. The buyer's details are the current ones. */
export function documentSale(
  db: Reader,
  sale: SaleRecord,
  company: DocumentCompany,
): Omit<DocumentSale, 'lines'> {
  const { customer, payments: tenders } = sale
  const invoiceKind = issuableKind(sale)
  const eInvoice = readEInvoice(db, sale.id)
  // Undefined when nothing is signed yet and also when the image can't be drawn; in both cases the
  // unsigned code takes its place and isQrSigned is false.
  const signedQr = eInvoice?.signedQr && signedQrDataUrl(eInvoice.signedQr)
  const [total, tax] = [fromCents(sale.totalCents), fromCents(sale.taxCents)]
  const { receivedCents, onAccountCents } = settlementCents(sale.totalCents, tenders)
  // The first payment that isn't credit names the method, so credit followed by cash shows cash,
  // and credit alone shows credit. The taxable amount is the total less the tax: 11500 and 1500
  // cents give 100. A sale without a completion time puts the current time into its unsigned QR
  // code.
  return {
    invoiceNumber: sale.invoiceNumber,
    completedAt: sale.completedAt,
    cashierName: sale.cashier.displayName,
    customerName: customer?.name,
    customerVatNumber: customer?.vatNumber,
    customerCrNumber: customer?.crNumber,
    customerAddress: customer && buyerAddress(customer),
    customerPhone: customer?.phone,
    paymentMethod: (tenders.find(({ method }) => method !== 'credit') ?? tenders[0])?.method,
    invoiceKind,
    docKind: sale.kind,
    ...(sale.kind !== 'sale' && noteReference(db, sale)),
    uuid: eInvoice?.uuid,
    clearancePending: eInvoice?.clearancePending,
    isQrSigned: Boolean(signedQr),
    qrDataUrl:
      signedQr ?? buildUnsignedQrDataUrl(company, { timestamp: sale.completedAt ?? isoNow(), total, tax }),
    subtotal: fromCents(sale.subtotalCents),
    discount: fromCents(sale.discountCents),
    taxableAmount: fromCents(sale.totalCents - sale.taxCents),
    tax,
    total,
    amountPaid: fromCents(receivedCents),
    onAccount: fromCents(onAccountCents),
    change: fromCents(sale.changeCents),
  }
}

function issuableKind({ id, invoiceNumber, invoiceKind, customer }: SaleRecord): DocumentSale['invoiceKind'] {
  const buyerVatNumber = customer?.vatNumber
  // names the invoice, because it may be one of many in an export
  if (invoiceKind === 'standard' && !isValidVatNumber(buyerVatNumber))
    throw refusal(printingMessages.printBuyerVatMissing, { detail: invoiceNumber ?? id })
  // A stored kind is kept; only a sale without one gets it from the buyer's current VAT number.
  return invoiceKind ?? computeInvoiceKind({ buyerVatNumber })
}

function buyerAddress(buyer: NonNullable<SaleRecord['customer']>): string | null {
  const { buildingNumber, street, district, city, postalCode } = buyer
  // Number 12, King Road, no district, Jeddah and 21000 give "12 King Road، Jeddah 21000". With no
  // part filled in, the empty text becomes null.
  return (
    joined([joined([buildingNumber, street], ' '), district, joined([city, postalCode], ' ')], '، ') || null
  )
}

const joined = (parts: readonly (string | null)[], separator: string): string =>
  parts.filter(part => part?.trim()).join(separator)

const selectInvoiceNumber = prepared((db, saleId: Slot<string>) =>
  db.select({ invoiceNumber: sales.invoiceNumber }).from(sales).where(eq(sales.id, saleId)),
)

/**
 * A failed or empty lookup leaves the original number out, and the note still prints.
 */
const noteReference = (db: Reader, { originalSaleId, returnReason }: SaleRecord) => ({
  originalInvoiceNumber:
    originalSaleId &&
    optionalRead('original-sale', () => selectInvoiceNumber.get(db, originalSaleId)?.invoiceNumber),
  noteReason: returnReason,
})
