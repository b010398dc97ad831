/*
 * Builds the notes text of a platform sale from the order's kind and table, its number if it has
 * one, a fixed phrase and the order's marker. Number 7 at table T4 begins "طلب طاولة T4 #7".
 */
import { SALE_NOTES_MAX_LENGTH } from '#contract/sale-notes.ts'
import { orderMarker } from './order-sale.ts'
import type { PlatformOrderSaleInput } from './platform-order.ts'

/** The notes of a sale that was recorded without a cashier. */
export function recordedSaleNotes(order: PlatformOrderSaleInput): string {
  const { onlineOrderId, orderNumber } = order
  const number = orderNumber === null ? [] : [`#${orderNumber}`]
  return [describe(order), ...number, '- تسجيل تلقائي من المنصة', orderMarker(onlineOrderId)]
    .join(' ')
    .slice(0, SALE_NOTES_MAX_LENGTH)
}

function describe({ kind, tableName }: PlatformOrderSaleInput): string {
  if (kind !== 'dine-in') return 'طلب سيارة (صوتي)'
  return tableName ? `طلب طاولة ${tableName}` : 'طلب صالة'
}
