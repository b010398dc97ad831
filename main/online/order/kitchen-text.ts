import { fromCents } from '#common/decimal.ts'
import type { NormalizedOnlineOrder } from './platform-order.ts'

type Labelled = Pick<
  NormalizedOnlineOrder,
  'orderId' | 'orderNumber' | 'kind' | 'tableName' | 'vehicleNumber'
>

/** What the kitchen calls an online order. */
export function kitchenLabel({ orderId, orderNumber, kind, tableName, vehicleNumber }: Labelled): string {
  const reference = `#${orderNumber ?? orderId.slice(0, 8)}`
  if (kind === 'drive-thru') {
    // a car stays on one line with its number
    const car = vehicleNumber !== null && vehicleNumber > 0 ? ` · سيارة\u00a0${vehicleNumber}` : ''
    return `طلب سيارة ${reference}${car}`
  }
  const table = tableName ?? ''
  const word = /^\s*طاولة/.test(table) ? '' : 'طاولة '
  return `${word}${table} ${reference}`.replace(/\s+/g, ' ').trim()
}

/** What the kitchen is told of an online order, and again when that changes. */
export const kitchenText = (order: NormalizedOnlineOrder) => ({
  label: kitchenLabel(order),
  notes: kitchenNotes(order),
})

export const kitchenOrderType = ({ kind }: Pick<NormalizedOnlineOrder, 'kind'>) =>
  kind === 'dine-in' ? 'dine-in' : 'takeaway'

/** The order written out, for a kitchen that reads the notes alone. */
export function kitchenNotes(order: NormalizedOnlineOrder): string {
  const { orderNumber, kind, items, totalCents, paymentStatus, notes } = order
  const number = orderNumber === null ? '' : `#${orderNumber}`
  const isPaid = paymentStatus === 'paid'
  return [
    `طلب أونلاين ${number} (${kind === 'dine-in' ? 'صالة' : 'سيارة'})`.trim(),
    ...items.map(({ quantity, productName, manualAddition }) =>
      [`${quantity} × ${productName}`, ...(manualAddition ? [`إضافة: ${manualAddition}`] : [])].join(' — '),
    ),
    `الإجمالي: ${fromCents(totalCents).toFixed(2)} ر.س — ${isPaid ? 'مدفوع' : 'غير مدفوع (يُحصّل في الكاشير)'}`,
    ...(notes ? [`ملاحظات العميل: ${notes}`] : []),
  ].join('\n')
}
