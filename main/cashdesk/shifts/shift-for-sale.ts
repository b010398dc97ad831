import { and, eq, sql } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { cashMessages } from '#contract/messages/cash-messages.ts'
import { prepared, type Reader, type Slot, type Tx } from '#main/runtime/index.ts'
import { shifts } from '../tables.ts'
import { readShiftSettings } from './shift-settings.ts'

const selectOpenShift = prepared((db, cashierUserId: Slot<string>) =>
  db
    .select({ id: shifts.id })
    .from(shifts)
    // a literal: with a bound status, SQLite plans the query anew at every run to see if its partial index fits
    .where(and(eq(shifts.cashierUserId, cashierUserId), sql`${shifts.status} = 'open'`)),
)

export const openShiftIdOf = (db: Reader, { id }: AuthenticatedUser): string | undefined =>
  selectOpenShift.get(db, id)?.id

const selectOpenShifts = prepared(db =>
  db.select({ id: shifts.id, openedAt: shifts.openedAt }).from(shifts).where(sql`${shifts.status} = 'open'`),
)

/**
 * The shift that has the cash of an order which is handed over now: that of whoever does it, else the only open one.
 * Null when none is open, or several are and nobody can tell. What was handed over earlier, `at`, is in no shift that
 * was opened after it.
 */
export function shiftTakingCash(
  db: Reader,
  { actor, at }: { readonly actor?: AuthenticatedUser | undefined; readonly at?: string | undefined } = {},
): string | null {
  const own = actor && openShiftIdOf(db, actor)
  if (own) return own
  const [only, ...others] = selectOpenShifts
    .all(db)
    .filter(({ openedAt }) => at === undefined || openedAt <= at)
  return only && others.length === 0 ? only.id : null
}

/**
 * The shift that a sale, return or debit note belongs to; null where the actor may work without one.
 * It takes the document's transaction, so that the shift can't end in between.
 */
export function resolveShiftForSale(tx: Tx, actor: AuthenticatedUser): string | null {
  const shiftId = openShiftIdOf(tx, actor)
  if (shiftId) return shiftId
  if (actor.permissions.includes('sales.manage') || !readShiftSettings(tx).requireShiftForSales) return null
  throw refusal(cashMessages.saleWithoutShift)
}
