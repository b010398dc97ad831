import { fromCents } from '#common/decimal.ts'
import { refusal } from '#contract/domain-error.ts'
import { orderMessages } from '#contract/messages/order-messages.ts'
import { type CartLineInput, MANUAL_ADDITION_MAX_LENGTH } from '#contract/sales.ts'
import type { Tx } from '#main/runtime/index.ts'
import { findOrderedProduct } from './ordered-product.ts'
import type { PlatformOrderItem } from './platform-order.ts'
import { unmatchedItemsId } from './unmatched-items.ts'

/** The order's items as a cart at the platform's prices. An item never fails for want of a product. */
export function platformLines(tx: Tx, items: readonly PlatformOrderItem[]): CartLineInput[] {
  if (items.length === 0) throw refusal(orderMessages.platformOrderEmpty)
  return items.flatMap(item => {
    const productId = findOrderedProduct(tx, item) ?? unmatchedItemsId(tx)
    const { manualAddition } = item
    return splitPrice(item).map(({ quantity, unitCents }) => ({
      productId,
      quantity,
      unitPrice: fromCents(unitCents),
      discount: 0,
      modifiers: [],
      ...(manualAddition && { manualAddition: shortened(manualAddition) }),
    }))
  })
}

/** The invoice needs no more. The kitchen has the order itself, with the whole text. */
const shortened = (text: string): string =>
  text.length > MANUAL_ADDITION_MAX_LENGTH ? `${text.slice(0, MANUAL_ADDITION_MAX_LENGTH - 1)}…` : text

/** 3 for 10.00 are 2 at 3.33 and 1 at 3.34, so that the lines add up to what the customer pays. */
function splitPrice({ quantity, lineTotalCents }: PlatformOrderItem) {
  const remainder = lineTotalCents % quantity
  const unitCents = (lineTotalCents - remainder) / quantity
  if (remainder === 0) return [{ quantity, unitCents }]
  return [
    { quantity: quantity - 1, unitCents },
    { quantity: 1, unitCents: unitCents + remainder },
  ]
}
