import { fromCents } from '#common/decimal.ts'
import { shortened } from '#common/shortened.ts'
import { refusal } from '#contract/domain-error.ts'
import { orderMessages } from '#contract/messages/order-messages.ts'
import { type CartLineInput, MANUAL_ADDITION_MAX_LENGTH } from '#contract/sales.ts'
import type { Tx } from '#main/runtime/index.ts'
import type { SoldNames } from '../completion/sold-names.ts'
import { findOrderedProduct } from './ordered-product.ts'
import { owedAmount } from './owed-amount.ts'
import type { PlatformOrderItem, PlatformOrderSaleInput } from './platform-order.ts'
import { onlineFeesId, unmatchedItemsId } from './platform-product.ts'

const MAX_NAME_LENGTH = 160

interface PlatformCart {
  readonly lines: CartLineInput[]
  readonly names: SoldNames
  /** The platform's, in riyals. */
  readonly saleDiscount: number
}

/**
 * The order's items as a cart that comes to what the customer owes. An item never fails for want of a product, and is then
 * sold under the name that the customer knows. The kitchen has the order itself, with texts of any length.
 */
export function platformCart(
  tx: Tx,
  order: Pick<PlatformOrderSaleInput, 'items' | 'totalCents'>,
): PlatformCart {
  const { items, feesCents, discountCents } = owedAmount(order)
  if (items.length === 0) throw refusal(orderMessages.platformOrderEmpty)
  const cart = items.flatMap(item => {
    const known = findOrderedProduct(tx, item)
    const productId = known ?? unmatchedItemsId(tx)
    const { productName, manualAddition } = item
    const names =
      known || !productName.trim()
        ? undefined
        : { productName: shortened(productName.trim(), MAX_NAME_LENGTH), productNameAr: null }
    return splitPrice(item).map(({ quantity, unitCents }) => {
      const line = plainLine(productId, quantity, unitCents)
      const addition = manualAddition && shortened(manualAddition, MANUAL_ADDITION_MAX_LENGTH)
      return { names, line: { ...line, ...(addition && { manualAddition: addition }) } }
    })
  })
  const lines: CartLineInput[] = cart.map(({ line }) => line)
  // last, so that the items' lines stay in the order of the items
  if (feesCents > 0) lines.push(plainLine(onlineFeesId(tx), 1, feesCents))
  return { lines, names: cart.map(({ names }) => names), saleDiscount: fromCents(discountCents) }
}

const plainLine = (productId: string, quantity: number, unitCents: number): CartLineInput => ({
  productId,
  quantity,
  unitPrice: fromCents(unitCents),
  discount: 0,
  modifiers: [],
})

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
