/*
 * Posts stock movements from a cursor in the settings onwards, in pages of 50 with one transaction
 * each. Movements that belong to a sale or purchase are passed over, and the others get an entry
 * from postMovement inside a part of the transaction. The cursor moves in the same transaction as
 * the entries, so the two can't drift apart. Order matters: the cursor stands for everything
 * before it, so nothing behind a failed movement may be posted first.
 */
import { asc, gt } from 'drizzle-orm'
import type { PostingOutcome } from '#contract/accounting-results.ts'
import { refusal } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { LEDGER_CURSOR, syncInventoryCostsTx } from '#main/catalog/index.ts'
import { inventoryMovements } from '#main/catalog/stock/tables.ts'
import {
  type Db,
  prepared,
  type Reader,
  SettingsRepository,
  type Slot,
  type Tx,
} from '#main/runtime/index.ts'
import { systemAccounts } from '../journal/books.ts'
import { stockAdjustmentDraft } from '../journal/money-drafts.ts'
import { postDraft } from '../journal/post-draft.ts'
import { hasEntry } from '../journal/write-entry.ts'
import { clearFailure, recordFailure } from './posting-failures.ts'
import { inShortTransactions } from './short-transactions.ts'

const PAGE = 50
/** Their value is posted with their document. */
const DOCUMENT_MOVEMENTS: ReadonlySet<string> = new Set([
  'sale',
  'sale_return',
  'purchase_receive',
  'purchase_return',
])

const { seq, id, type, valueCents, referenceType, createdAt } = inventoryMovements
const selectNext = prepared((db, cursor: Slot<number>) =>
  db
    .select({ seq, id, type, valueCents, referenceType, createdAt })
    .from(inventoryMovements)
    .where(gt(seq, cursor))
    .orderBy(asc(seq))
    .limit(PAGE),
)
type Movement = ReturnType<typeof selectNext.all>[number]

const cursorOf = (db: Reader): number => Number(new SettingsRepository(db).get(LEDGER_CURSOR) ?? 0)

/**
 * Posts the changes of the stock's value that no document explains, in the order in which they happened. It stops at the
 * first that can't be posted, and the next pass begins there.
 */
export async function postMovements(db: Db, signal: AbortSignal): Promise<PostingOutcome> {
  const outcome = { posted: 0, failed: 0 }
  // Spares a transaction when nothing lies behind the cursor.
  if (selectNext.get(db, cursorOf(db)) === undefined) return outcome
  await inShortTransactions(db, signal, tx => {
    syncInventoryCostsTx(tx)
    const start = cursorOf(tx)
    const movements = selectNext.all(tx, start)
    let reached = start
    for (const movement of movements) {
      // If 11 is a sale, 12 an adjustment that fails and 13 another, the cursor stops at 11 and 13
      // isn't tried.
      if (!DOCUMENT_MOVEMENTS.has(movement.type) && !tryToPost(tx, movement, outcome)) break
      reached = movement.seq
    }
    if (reached > start) new SettingsRepository(tx).set(tx, LEDGER_CURSOR, String(reached))
    // Goes on only after a full page that was passed to its end; a short page, an empty one or a
    // failure ends the pass.
    return movements.length === PAGE && reached === movements.at(-1)?.seq
  })
  return outcome
}

function tryToPost(tx: Tx, movement: Movement, outcome: PostingOutcome): boolean {
  try {
    tx.part(() => postMovement(tx, movement))
    outcome.posted++
    return true
  } catch (failure) {
    // Written outside the part that failed, in the transaction that goes on to save the cursor.
    recordFailure(tx, 'stock_move', movement.id, failure)
    outcome.failed++
    return false
  }
}

function postMovement(tx: Tx, { id, type, valueCents, referenceType, createdAt }: Movement): void {
  if (valueCents === null) throw refusal(accountingMessages.stockCostUnknown)
  // A movement that has its entry already isn't posted again, but still counts as posted and loses
  // its failure.
  if (!hasEntry(tx, 'stock_move', id)) {
    const offset = referenceType === 'ProductInitialStock' ? 'owner_capital' : 'inventory_adjustment'
    postDraft(tx, systemAccounts(tx), stockAdjustmentDraft(`Stock ${type}`, valueCents, offset), {
      sourceType: 'stock_move',
      sourceId: id,
      date: createdAt,
    })
  }
  clearFailure(tx, 'stock_move', id)
}
