import { isValidVatNumber } from '#common/buyer-vat.ts'
import type { DocumentCompany, DocumentSale } from '#common/documents/document-input.ts'
import { isSheetField, type LineField, parseLineFieldKey } from './sheet/field-keys.ts'
import type { DemoPayment } from './sheet/sheet-controls.ts'
import { PLACEHOLDER } from './sheet/sheet-editor.ts'

/** The numbers are as read from the typed text, so they may be NaN. */
export interface PreviewLine {
  readonly productName: string
  readonly productSku: string
  readonly quantity: number
  readonly unitPrice: number
}

/** What was typed into the demo invoice; texts are not trimmed. It is never stored. */
export interface PreviewEdits {
  readonly lines: readonly PreviewLine[]
  readonly invoiceKind: DocumentSale['invoiceKind']
  readonly paymentMethod: DemoPayment
  /** Café only, like the table. */
  readonly orderType?: NonNullable<DocumentSale['orderType']>
  readonly tableNumber?: string
  readonly buyerName: string
  readonly buyerVat: string
  readonly buyerCr: string
  readonly buyerAddress: string
  /** Absent until typed into; then these four override the company profile. */
  readonly companyName?: string
  readonly companyVat?: string
  readonly companyCr?: string
  readonly companyPostal?: string
}

export const lacksBuyerVat = ({ invoiceKind, buyerVat }: PreviewEdits): boolean =>
  invoiceKind === 'standard' && !isValidVatNumber(buyerVat)

/** Returns the same object when nothing changes, so that no rebuild starts. */
export function applyPatch(edits: PreviewEdits, patch: Partial<PreviewEdits>): PreviewEdits {
  const patched = { ...edits, ...patch }
  return JSON.stringify(patched) === JSON.stringify(edits) ? edits : patched
}

export function typeInto(edits: PreviewEdits, key: string, text: string): Partial<PreviewEdits> {
  if (isSheetField(key)) return { [key]: text }
  const typed = parseLineFieldKey(key)
  return {
    lines: edits.lines.map((line, index) =>
      index === typed?.index ? editLine(line, typed.field, text) : line,
    ),
  }
}

export const addLine = ({ lines }: PreviewEdits): Partial<PreviewEdits> => ({
  lines: [...lines, { productName: '', productSku: '', quantity: 1, unitPrice: 0 }],
})

export const removeLine = ({ lines }: PreviewEdits, index: number): Partial<PreviewEdits> =>
  lines.length > 1 ? { lines: lines.filter((_, other) => other !== index) } : {}

/** A number that is blank becomes the placeholder, or the document would have no row to type it into. */
export function mergeCompany(company: DocumentCompany, edits: PreviewEdits): DocumentCompany {
  const number = (typed: string | undefined, stored?: string | null) =>
    (typed?.trim() ?? stored) || PLACEHOLDER
  const firmName = edits.companyName?.trim()
  return {
    ...company,
    // whichever of the two is the document's heading
    ...(firmName && (company.legalName ? { legalName: firmName } : { name: firmName })),
    vatNumber: number(edits.companyVat, company.vatNumber),
    crNumber: number(edits.companyCr, company.crNumber),
    postalCode: number(edits.companyPostal, company.postalCode),
  }
}

/** What a field of the sheet shows; never read from the document, which formats and fills in. */
export function fieldText(edits: PreviewEdits, profile: DocumentCompany, key: string): string {
  const company = mergeCompany(profile, edits)
  const texts = {
    ...edits,
    companyName: edits.companyName ?? (company.legalName || company.name),
    companyVat: company.vatNumber,
    companyCr: company.crNumber,
    companyPostal: company.postalCode,
  }
  if (isSheetField(key)) return texts[key] ?? ''
  const asked = parseLineFieldKey(key)
  const value = asked && edits.lines[asked.index]?.[LINE_VALUES[asked.field]]
  return typeof value === 'string' || Number.isFinite(value) ? String(value) : ''
}

const LINE_VALUES = { name: 'productName', sku: 'productSku', qty: 'quantity', price: 'unitPrice' } as const

const editLine = (line: PreviewLine, field: LineField, text: string): PreviewLine => ({
  ...line,
  [LINE_VALUES[field]]: field === 'qty' || field === 'price' ? readNumber(text) : text,
})

/** Blank is 0. `Number` alone would also take "0x10" and "Infinity". */
const readNumber = (text: string): number => (/^[\s\d.e+-]*$/i.test(text) ? Number(text) : Number.NaN)
