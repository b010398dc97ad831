/*
 * Moves stock for the lines of a purchase and of a return to the supplier. Both functions walk
 * their lines in order, look up each product and hand the line on: to `receiveGoods` on the way
 * in, to `takeGoods` on the way out. The caller's transaction is passed all the way through, so
 * the stock and the document are written or dropped together.
 */
import { productLabel } from '#common/product-display-name.ts'
import { refusal } from '#contract/domain-error.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import { stockMessages } from '#contract/messages/stock-messages.ts'
import type { Tx } from '#main/runtime/index.ts'
import { activeProduct } from './active-product.ts'
import { type Arrival, receiveGoods } from './receive-goods.ts'
import { isGood, takeGoods } from './take-goods.ts'

/** Its dates have been checked with the purchase. */
export interface PurchaseReceiptLine extends Arrival {
  readonly purchaseLineId: string
}

interface PurchaseReturnLine {
  readonly productId: string
  readonly quantity: number
}

/** Receives the purchased goods, in the transaction that records the purchase. */
export function receivePurchaseLinesTx(
  tx: Tx,
  actorUserId: string,
  purchaseId: string,
  lines: readonly PurchaseReceiptLine[],
): void {
  for (const line of lines) {
    activeProduct(tx, line.productId, saleMessages.productsUnavailable)
    const { purchaseLineId } = line
    receiveGoods(tx, line, {
      type: 'purchase_receive',
      actorUserId,
      purchaseLineId,
      referenceType: 'Purchase',
      referenceId: purchaseId,
    })
  }
}

/** Issues goods returned to the supplier, in the transaction that records the return. */
export function issuePurchaseReturnLinesTx(
  tx: Tx,
  actorUserId: string,
  returnId: string,
  lines: readonly PurchaseReturnLine[],
): void {
  // A later line finds what the earlier ones left: of 5 good pieces, lines of 2 and 4 fail at the
  // second. The error must reach the caller's transaction, or the first line would stay issued.
  for (const { productId, quantity } of lines) {
    const product = activeProduct(tx, productId, saleMessages.productsUnavailable)
    takeGoods(
      tx,
      {
        productId,
        type: 'purchase_return',
        quantityDelta: -quantity,
        actorUserId,
        referenceType: 'Purchase',
        referenceId: returnId,
      },
      {
        mayTake: isGood,
        whenShort: () => refusal(stockMessages.stockShortToReturn, { detail: productLabel(product) }),
      },
    )
  }
}
