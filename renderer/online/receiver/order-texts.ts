import { fromCents } from '#common/decimal.ts'
import { formatDifference } from '#common/format-money.ts'
import type { OnlineOrderMapping } from '#contract/online.ts'
import type { UnsettledChange } from '#contract/restaurant.ts'
import { signedQuantity } from '#renderer/restaurant/orders/order-view.ts'

export const itemsOf = ({ items }: Pick<OnlineOrderMapping, 'items'>): string =>
  items.map(({ quantity, productName }) => `${quantity}× ${apart(productName)}`).join('، ')

/** What was changed after the invoice, and what all there is to settle comes to. */
export function changeOf({ items, amountCents }: UnsettledChange): string {
  const changed = items.map(({ quantity, productName }) =>
    [apart(signedQuantity(quantity)), apart(productName)].join(' '),
  )
  const difference = apart(formatDifference(fromCents(amountCents)))
  return changed.length > 0 ? `${changed.join('، ')} = ${difference}` : difference
}

/** In its own direction, whatever stands beside it. */
const apart = (text: string): string => `\u2068${text}\u2069`
