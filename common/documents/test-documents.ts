/*
 * Makes complete document inputs for tests, which name only the fields they care about. Changes
 * are spread over the defaults and win; a given list of lines replaces the default one whole.
 */
import type { DocumentCompany, DocumentInput, DocumentLine, DocumentSale } from './document-input.ts'

export type DocumentChanges = Partial<Omit<DocumentInput, 'company' | 'sale'>> & {
  readonly company?: Partial<DocumentCompany>
  readonly sale?: Partial<DocumentSale>
}

/**
 * The amounts agree with testDocument's totals: 2 × 50 is 100, and 15% VAT makes 115. Nothing is
 * recalculated when one is changed.
 */
export const testLine = (changes: Partial<DocumentLine> = {}): DocumentLine => ({
  productName: 'Tea',
  quantity: 2,
  unitPrice: 50,
  discount: 0,
  lineTotal: 115,
  taxRateBps: 1500,
  modifiers: [],
  ...changes,
})

/** An English 80 mm receipt for one line, without anything that may be absent but its number and time. */
export const testDocument = ({ company, sale, ...rest }: DocumentChanges = {}): DocumentInput => ({
  format: 'thermal',
  paperWidthMm: 80,
  ...rest,
  company: { name: 'Corner Shop', ...company },
  sale: {
    invoiceNumber: 'INV-000042',
    invoiceKind: 'simplified',
    docKind: 'sale',
    completedAt: new Date(2026, 2, 7, 8, 5, 9).toISOString(),
    subtotal: 100,
    discount: 0,
    taxableAmount: 100,
    tax: 15,
    total: 115,
    lines: [testLine()],
    ...sale,
  },
})
