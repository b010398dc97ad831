/*
 * Defines the string keys that tie an input in the sheet to one value of the edits, and turns a
 * key back into its parts or into a name to be spoken. A key is either a plain name such as
 * `buyerVat` or a line key such as `line.0.qty`. Both sets of names come from the label tables, so
 * a new field gets its type, its check and its label from one entry.
 */
import { receipts } from '#common/documents/labels.ts'
import { type Direction, type Label, shellLabel } from '#common/label.ts'

/** The sheet's fields outside the item table, each with the name that a screen reader says. */
const SHEET_FIELDS = {
  companyName: { en: 'Firm name', ar: 'اسم المؤسسة' },
  companyVat: receipts.vatNumber,
  companyCr: receipts.crNumber,
  companyPostal: receipts.postalCode,
  tableNumber: { en: 'Table', ar: 'الطاولة' },
  buyerName: { en: 'Buyer name', ar: 'اسم العميل' },
  buyerVat: { en: 'Buyer VAT number', ar: 'الرقم الضريبي للمشتري' },
  buyerCr: { en: 'Buyer CR number', ar: 'السجل التجاري للمشتري' },
  buyerAddress: { en: 'Buyer address', ar: 'عنوان المشتري' },
} satisfies Record<string, Label>

const LINE_FIELDS = { name: receipts.item, sku: receipts.sku, qty: receipts.qty, price: receipts.unitPrice }

export type SheetField = keyof typeof SHEET_FIELDS
export type LineField = keyof typeof LINE_FIELDS

/** Names one editable value of the sheet. */
export type FieldKey = SheetField | `line.${number}.${LineField}`

export const isSheetField = (key: string): key is SheetField => Object.hasOwn(SHEET_FIELDS, key)
const isLineField = (word: string): word is LineField => Object.hasOwn(LINE_FIELDS, word)

export function parseLineFieldKey(key: string): { index: number; field: LineField } | undefined {
  // `line.2.price` gives index 2, counted from zero, and field `price`. If the pattern fails,
  // `field` falls back to an empty text, which is no line field, so the result is undefined, as it
  // is for `line.0.other`.
  const [, index, field = ''] = /^line\.(\d+)\.(\w+)$/.exec(key) ?? []
  return isLineField(field) ? { index: Number(index), field } : undefined
}

/** Such as "Buyer name", or "Qty 2" in the second line. */
export function fieldName(key: FieldKey, direction: Direction): string {
  if (isSheetField(key)) return shellLabel(SHEET_FIELDS[key], direction)
  const line = parseLineFieldKey(key)
  return line ? `${shellLabel(LINE_FIELDS[line.field], direction)} ${line.index + 1}` : key
}
