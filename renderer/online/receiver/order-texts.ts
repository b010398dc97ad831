/*
 * Builds the one-line texts of an online order: its items, and what changed after its invoice.
 */
import { fromCents } from '#common/decimal.ts'
import { formatDifference } from '#common/format-money.ts'
import { isolated } from '#common/unicode-text.ts'
import type { OnlineOrderMapping } from '#contract/online.ts'
import type { UnsettledChange } from '#contract/restaurant.ts'
import { signedQuantity } from '#renderer/restaurant/orders/order-view.ts'

/**
 * Each name is isolated so that Latin and Arabic names side by side keep their own direction and
 * the quantities stay next to their items.
 */
export const itemsOf = ({ items }: Pick<OnlineOrderMapping, 'items'>): string =>
  items.map(({ quantity, productName }) => `${quantity}× ${isolated(productName)}`).join('، ')

/** What was changed after the invoice, and what all there is to settle comes to. */
export function changeOf({ items, amountCents }: UnsettledChange): string {
  // The signed quantity gets an isolate of its own, which keeps the sign on the right side of the
  // number in Arabic text.
  const changed = items.map(({ quantity, productName }) =>
    [isolated(signedQuantity(quantity)), isolated(productName)].join(' '),
  )
  const difference = isolated(formatDifference(fromCents(amountCents)))
  // With no changed items the difference stands alone, without an equals sign.
  return changed.length > 0 ? `${changed.join('، ')} = ${difference}` : difference
}
