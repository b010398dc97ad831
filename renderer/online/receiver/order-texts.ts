import { fromCents } from '#common/decimal.ts'
import { formatDifference } from '#common/format-money.ts'
import type { OnlineOrderMapping } from '#contract/online.ts'
import type { UnsettledChange } from '#contract/restaurant.ts'
import { signedQuantity } from '#renderer/restaurant/orders/order-view.ts'
import type { Label } from '#renderer/ui/language.ts'
import { receiver } from './receiver-labels.ts'

const NAMES_ITSELF = /^\s*(طاولة|table)/i

type Place = Pick<OnlineOrderMapping, 'kind' | 'tableName' | 'vehicleNumber'>

/** Where the order goes: a table or a car. */
export function placeOf({ kind, tableName, vehicleNumber }: Place): Label {
  if (kind !== 'dine-in') return numbered(receiver.car, vehicleNumber)
  if (tableName && NAMES_ITSELF.test(tableName)) return { en: tableName, ar: tableName }
  return numbered(receiver.table, tableName)
}

const numbered = ({ en, ar }: Label, number: string | number | null): Label => ({
  en: `${en} ${number ?? ''}`,
  ar: `${ar} ${number ?? ''}`,
})

/** What was changed after the invoice, and by how much. */
export const changeOf = ({ items, amountCents }: UnsettledChange): string =>
  [
    items.map(({ quantity, productName }) => `${signedQuantity(quantity)} ${productName}`).join('، '),
    formatDifference(fromCents(amountCents)),
  ].join(' = ')

export const itemsOf = ({ items }: Pick<OnlineOrderMapping, 'items'>): string =>
  items.map(({ quantity, productName }) => `${quantity}× ${productName}`).join('، ')
