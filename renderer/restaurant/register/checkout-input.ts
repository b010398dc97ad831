import type { OrderType } from '#contract/restaurant.ts'
import { formatRestaurantSaleNotes, SALE_NOTES_MAX_LENGTH } from '#contract/sale-notes.ts'
import type { CompleteSaleInput, PaymentInput } from '#contract/sales.ts'
import type { RegisterState } from '#renderer/sales/cart/register-store.ts'

/** The first line of the sale's notes, such as `[dine-in][T4]`. Only a dine-in order has a table. */
export const orderTagOf = (orderType: OrderType, tableCode: string | undefined): string =>
  orderType === 'dine-in' && tableCode ? `[${orderType}][${tableCode}]` : `[${orderType}]`

/** What the tag and its line feed leave of the sale's notes. */
export const noteLimitOf = (orderTag: string): number => SALE_NOTES_MAX_LENGTH - orderTag.length - 1

const HALF_AN_EMOJI = /[\ud800-\udbff]$/

/** A café sale is a cash sale without customer. Only an online order has a discount, which the platform has given. */
export function restaurantCheckoutInput(
  { activeSaleId, orderNote, saleDiscount, toCartInput }: RegisterState,
  orderTag: string,
  payments: PaymentInput[],
): CompleteSaleInput {
  // the tag may have grown since the note was typed
  const note = orderNote.slice(0, noteLimitOf(orderTag)).replace(HALF_AN_EMOJI, '')
  return {
    ...(activeSaleId && { saleId: activeSaleId }),
    saleType: 'cash',
    customerId: null,
    lines: toCartInput(),
    saleDiscount,
    payments,
    notes: formatRestaurantSaleNotes(orderTag, note),
  }
}
