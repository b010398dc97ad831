import { builtInName } from '../built-in-names.ts'
import type { Label } from '../label.ts'
import type { DocumentCompany, DocumentLine, DocumentSale } from './document-input.ts'
import { ownDirection, run } from './document-page.ts'
import { type Content, html, joinPresent } from './html.ts'
import { type ReceiptLabelKey, receipts } from './labels.ts'
import type { SettledAmount } from './settled-amounts.ts'
import type { Wording } from './wording.ts'

/** Texts that several layouts share and the label table lacks. */
export const saleTexts = {
  buyerDetails: { en: 'Buyer details', ar: 'بيانات المشتري' },
  unitPrice: { en: 'Unit price', ar: 'سعر الوحدة' },
  returnPolicy: { en: 'Return policy', ar: 'سياسة الإرجاع' },
  qrMissing: { en: 'QR missing', ar: 'رمز QR غير متوفر' },
  awaitingClearance: {
    en: 'Awaiting ZATCA clearance — do not hand to the buyer yet',
    ar: 'بانتظار اعتماد هيئة الزكاة — لا تُسلَّم للمشتري قبل الاعتماد',
  },
} as const satisfies Record<string, Label>

/** Below 70 mm a roll gets the smaller type. */
export const isNarrow = (paperWidthMm: number): boolean => paperWidthMm < 70

/** Its English text is also the subtitle, in both languages. */
export function titleOf({ docKind, invoiceKind }: DocumentSale): Label {
  if (docKind === 'return') return receipts.creditNote
  if (docKind === 'debit') return receipts.debitNote
  return invoiceKind === 'standard' ? receipts.standardTaxInvoice : receipts.simplifiedTaxInvoice
}

export const pageTitleOf = (sale: DocumentSale, { t }: Wording): string => sale.invoiceNumber || t('receipt')

export const firmOf = (company: DocumentCompany): Content => ownDirection(company.legalName || company.name)

export const sellerVatOf = (company: DocumentCompany) => company.vatNumber || company.taxId

/** A new shop has our own closing line stored, in English. */
export const footerOf = ({ footerText }: DocumentCompany, { t }: Wording): Content =>
  ownDirection(footerText === receipts.thankYou.en ? t('thankYou') : footerText)

export const contactOf = ({ address, phone }: DocumentCompany): Content =>
  joinPresent([ownDirection(address), ownDirection(phone)], ' | ')

export const logoOf = ({ logoMimeType, logoData }: DocumentCompany, className: string): Content =>
  logoMimeType &&
  logoData &&
  html`<img class="${className}" src="data:${logoMimeType};base64,${logoData}" alt="">`

export const qrImageOf = ({ qrDataUrl, isQrSigned }: DocumentSale): Content =>
  qrDataUrl && html`<img src="${qrDataUrl}" alt="ZATCA QR"${isQrSigned && html` class="signed-qr"`}>`

/**
 * A signed code has about 100 modules a side, and a reader needs three printer dots for each. At 203 dots an inch
 * this size has them even after a 58 mm page is scaled down to its narrower print head.
 */
export const SIGNED_QR_ON_ROLL = 'img.signed-qr { width: 48mm; height: 48mm; }'

/** "VAT Number: 300…" as a line of the class; nothing without the number. */
export const numberLine = (className: string, label: string, number: string | null | undefined): Content =>
  number && html`<div class="${className}">${label}: ${run(number)}</div>`

/** The label is the row's first child and the value its last: the design panels' editor finds them so. */
export const labelledRow = (className: string, label: Content, value: Content): Content =>
  value && html`<div class="${className}"><span>${label}</span><span>${value}</span></div>`

/** A run, or nothing for an absent text. */
export const optionalRun = (text: string | null | undefined): Content => text && run(text)

/** What a credit or debit note says of the invoice that it corrects. */
export function noteReferenceOf(sale: DocumentSale): { label: ReceiptLabelKey; value: Content }[] {
  if (sale.docKind !== 'return' && sale.docKind !== 'debit') return []
  const items = [
    { label: 'originalInvoice', value: optionalRun(sale.originalInvoiceNumber) },
    { label: 'noteReason', value: ownDirection(sale.noteReason) },
  ] as const
  return items.filter(item => item.value)
}

/** The VAT and registration numbers of a standard invoice's buyer. */
export const buyerNumbersOf = (sale: DocumentSale, { t }: Wording, rowClass: string): Content => [
  labelledRow(rowClass, t('vatNumber'), run(sale.customerVatNumber)),
  labelledRow(rowClass, t('crNumber'), optionalRun(sale.customerCrNumber)),
]

export const modifiersOf = (line: DocumentLine): Content[] =>
  line.modifiers.map(({ name, quantity }) => ownDirection(quantity > 1 ? `${name} ×${quantity}` : name))

export const hasTender = (sale: DocumentSale): boolean =>
  typeof sale.amountPaid === 'number' || typeof sale.change === 'number'

/** Of a branch or a unit: those that every shop starts with have a name in both languages. */
export const recordName = (name: string | null | undefined, { t }: Pick<Wording, 't'>): Content =>
  ownDirection(name && builtInName(name, t))

/** Such as "Paid / Change". */
export const namesOf = (amounts: readonly SettledAmount[], { t }: Wording): string =>
  amounts.map(({ label }) => t(label)).join(' / ')

/** A run for each, so that in Arabic too they stand in the order of their names. */
export const sumsOf = (amounts: readonly SettledAmount[], { money }: Wording): Content =>
  joinPresent(
    amounts.map(({ amount }) => run(money(amount))),
    ' / ',
  )

export const taxCaptionOf = ({ taxRateLabel }: DocumentSale, { t }: Wording): Content =>
  ownDirection(taxRateLabel) || t('tax')
