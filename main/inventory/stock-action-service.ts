/*
 * Carries out the stock changes a user makes by hand: receiving, issuing, adjusting and writing
 * off. Each action runs in one transaction that looks up the product, moves the stock through a
 * shared helper and ends in `finish`, which writes the audit record and reads back the movement as
 * the answer. A refusal thrown on the way undoes all of it.
 */
import type { AuditAction } from '#common/audit-actions.ts'
import { toCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import type {
  AdjustStockInput,
  IssueStockInput,
  ReceiveStockInput,
  SafeInventoryMovementSummary,
  WriteOffStockInput,
} from '#contract/inventory.ts'
import { stockMessages } from '#contract/messages/stock-messages.ts'
import { recordChange } from '#main/access/index.ts'
import {
  balanceOf,
  checkBatchDates,
  type Goods,
  isPastExpiry,
  type RecordedMovement,
} from '#main/catalog/index.ts'
import { type Db, type Handled, isoNow, keepAnswer, type Tx } from '#main/runtime/index.ts'
import { activeProduct } from './active-product.ts'
import { correctStock } from './correct-stock.ts'
import { findMovement } from './movement-summaries.ts'
import { receiveGoods } from './receive-goods.ts'
import { isGood, takeGoods } from './take-goods.ts'

type ReceivedGoods = Handled<
  ReceiveStockInput,
  'productId' | 'quantity' | 'unitCost' | 'expiresAt' | 'producedAt' | 'batchNumber' | 'notes'
>

/** Manual stock changes of one product. */
export class StockActionService {
  readonly #db: Db

  constructor(db: Db) {
    this.#db = db
  }

  receive(input: ReceivedGoods, actor: AuthenticatedUser): SafeInventoryMovementSummary {
    const { productId, quantity, unitCost, notes } = input
    return this.#db.transaction(tx => {
      const { purchasePriceCents, trackExpiry } = activeProduct(tx, productId)
      // The dates are checked before anything is written, since whether an expiry date is required
      // depends on the product.
      const dates = checkBatchDates(input, { trackExpiry })
      // Only a missing cost falls back to the product's purchase price; a cost of 0 is kept, as
      // for free goods.
      const unitCostCents = unitCost === undefined ? purchasePriceCents : toCents(unitCost)
      const movement = receiveGoods(
        tx,
        { productId, quantity, unitCostCents, ...dates },
        { type: 'receive', actorUserId: actor.id, notes },
      )
      return finish(tx, movement, actor, 'inventory.receive', { quantity, ...dates })
    })
  }

  issue(
    { productId, quantity, notes }: Handled<IssueStockInput, 'productId' | 'quantity' | 'notes'>,
    actor: AuthenticatedUser,
  ): SafeInventoryMovementSummary {
    return this.#db.transaction(tx => {
      activeProduct(tx, productId)
      const movement = takeGoods(
        tx,
        { productId, type: 'issue', quantityDelta: -quantity, actorUserId: actor.id, notes },
        { mayTake: isGood, whenShort: () => refusal(stockMessages.stockShortToIssue) },
      )
      return finish(tx, movement, actor, 'inventory.issue', { quantity })
    })
  }

  /** Brings the stock to the quantity given. */
  adjust(
    { productId, quantity, reason }: Handled<AdjustStockInput, 'productId' | 'quantity' | 'reason'>,
    actor: AuthenticatedUser,
  ): SafeInventoryMovementSummary {
    return this.#db.transaction(tx => {
      activeProduct(tx, productId)
      // The balance can be below zero after overselling: counting 3 at a balance of -5 gives a
      // delta of 8. It is read inside the transaction, so the delta fits the balance it is applied
      // to.
      const quantityDelta = quantity - balanceOf(tx, productId)
      // A count that matches would record a movement of 0, so it is refused instead.
      if (quantityDelta === 0) throw refusal(stockMessages.stockUnchanged)
      const movement = correctStock(tx, {
        productId,
        type: 'adjustment',
        quantityDelta,
        actorUserId: actor.id,
        notes: reason,
        referenceType: 'ManualAdjustment',
      })
      return finish(tx, movement, actor, 'inventory.adjust', { quantity, reason: reason ?? null })
    })
  }

  writeOff(
    {
      productId,
      quantity,
      type,
      notes,
    }: Handled<WriteOffStockInput, 'productId' | 'quantity' | 'type' | 'notes'>,
    actor: AuthenticatedUser,
  ): SafeInventoryMovementSummary {
    return this.#db.transaction(tx => {
      activeProduct(tx, productId)
      const now = isoNow()
      // Any goods can be written off as damaged, but only those past their date as expired;
      // undated goods never qualify. `now` is taken once, so that all batches are judged at the
      // same instant.
      const { condition, mayTake } =
        type === 'damage'
          ? { condition: 'damaged' as const, mayTake: () => true }
          : { condition: 'expired' as const, mayTake: (goods: Goods) => isPastExpiry(goods, now) }
      const movement = takeGoods(
        tx,
        { productId, type, quantityDelta: -quantity, actorUserId: actor.id, notes, condition },
        { mayTake, whenShort: () => refusal(stockMessages.stockShortToWriteOff) },
      )
      return finish(tx, movement, actor, `inventory.${type}`, { quantity })
    })
  }
}

/**
 * Must be called after the movement is recorded and with the same `tx`, because it looks the
 * movement up by id. The audit entry is filed under the product, not the movement.
 */
function finish(
  tx: Tx,
  { id, productId }: RecordedMovement,
  actor: AuthenticatedUser,
  action: AuditAction,
  newValue: object,
): SafeInventoryMovementSummary {
  recordChange(tx, { actor, action, entity: 'StockBalance', entityId: productId, newValue })
  return keepAnswer(tx, findMovement(tx, id))
}
