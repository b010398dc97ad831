/*
 * Turns a document's lines into stock movements and the matching changes of batches. The
 * document's type picks both the sign and the batch function, so the two can't disagree: three
 * pieces sold change stock by -3, and three returned by +3.
 */
import { ONLINE_FEES_SKU } from '#common/online-fees.ts'
import { changeStock, consumeForSaleTx, restoreFromReturnTx } from '#main/catalog/index.ts'
import type { Tx } from '#main/runtime/index.ts'
import type { NewLine } from './write-document.ts'

const EFFECT_OF = {
  sale: { sign: -1, changeBatches: consumeForSaleTx },
  sale_return: { sign: 1, changeBatches: restoreFromReturnTx },
} as const

interface StockDocument {
  readonly type: keyof typeof EFFECT_OF
  readonly referenceId: string
  readonly actorUserId: string
}

/** Takes a sale's goods out of stock, or puts a return's back: one movement for each line. */
export function moveStock(tx: Tx, document: StockDocument, lines: readonly NewLine[]): void {
  // The batch function receives the plain quantity, without the sign, because its direction is
  // already fixed by its choice.
  const { sign, changeBatches } = EFFECT_OF[document.type]
  for (const { productId, quantity } of lines.filter(isOfGoods))
    changeStock(tx, { ...document, referenceType: 'Sale', productId, quantityDelta: sign * quantity }, () =>
      changeBatches(tx, productId, quantity),
    )
}

/**
 * Fees are a line of the document but nothing that lies in stock.
 */
const isOfGoods = ({ productSku }: NewLine): boolean => productSku !== ONLINE_FEES_SKU
