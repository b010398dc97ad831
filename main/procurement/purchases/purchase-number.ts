import { sql } from 'drizzle-orm'
import type { PurchaseKind } from '#contract/supplier-accounts.ts'
import { changedRow, type Db, prepared, type Tx } from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { purchaseInvoiceSequences } from '../tables.ts'

/** The prefix of purchases is a setting; this one is fixed. */
const RETURN_PREFIX = 'PUR-RET'

const advanceCounter = prepared((tx: Tx) => {
  const { id, prefix, nextNumber } = purchaseInvoiceSequences
  return tx
    .insert(purchaseInvoiceSequences)
    .values({ id: ONLY_ROW, nextNumber: 2 })
    .onConflictDoUpdate({ target: id, set: { nextNumber: sql`${nextNumber} + 1` } })
    .returning({ prefix, nextNumber })
})

/**
 * Takes the next number of the one counter that purchases and returns share. It commits by itself, so a number is
 * never issued twice, and a document that fails afterwards leaves a gap.
 */
export function nextPurchaseNumber(db: Db, kind: PurchaseKind): string {
  const counter = db.transaction(tx => changedRow(advanceCounter.get(tx)))
  const prefix = kind === 'purchase' ? counter.prefix : RETURN_PREFIX
  return `${prefix}-${String(counter.nextNumber - 1).padStart(6, '0')}`
}
