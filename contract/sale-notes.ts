import { orderTypeSchema } from './restaurant.ts'

export const SALE_NOTES_MAX_LENGTH = 500

// order type, then the table's code, which may itself hold brackets
const ORDER_TAG = new RegExp(`^\\[(?:${orderTypeSchema.options.join('|')})\\](?:\\[.*\\])?$`)

/** The notes of a café sale: the order tag, and below it what the cashier wrote. */
export function formatRestaurantSaleNotes(orderTag: string, note: string): string {
  const cashierNote = note.trim()
  return cashierNote ? `${orderTag}\n${cashierNote}` : orderTag
}

/** Empty for notes that don't come from the café register. */
export function getRestaurantCashierNote(notes: string | null | undefined): string {
  const endOfTag = notes?.indexOf('\n') ?? -1
  if (!notes || endOfTag < 0 || !ORDER_TAG.test(notes.slice(0, endOfTag))) return ''
  return notes.slice(endOfTag + 1).trim()
}
