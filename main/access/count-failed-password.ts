import { eq, sql } from 'drizzle-orm'
import { nowMs, type Tx } from '#main/runtime/index.ts'
import { users } from './tables.ts'

const MAX_FAILED_LOGINS = 5
const LOCKOUT_MINUTES = 15

/** Counts on the current row, since attempts can be concurrent. Returns true if this one locks the account. */
export function countFailedPassword(tx: Tx, userId: string): boolean {
  const lockEnd = new Date(nowMs() + LOCKOUT_MINUTES * 60_000).toISOString()
  const failures = sql`${users.failedLoginCount} + 1`
  const account = tx
    .update(users)
    .set({
      failedLoginCount: sql`iif(${failures} < ${MAX_FAILED_LOGINS}, ${failures}, 0)`,
      lockedUntil: sql`iif(${failures} < ${MAX_FAILED_LOGINS}, NULL, ${lockEnd})`,
    })
    .where(eq(users.id, userId))
    .returning({ lockedUntil: users.lockedUntil })
    .get()
  return account?.lockedUntil === lockEnd
}
