import { and, gt, isNull, notInArray } from 'drizzle-orm'
import { isoNow, type Reader, type Tx } from '#main/runtime/index.ts'
import { authSessions } from './tables.ts'

/** In a restored backup, a session that has ended since would open the shop again. */
export function keepSessionsEnded(current: Reader, restored: Tx): void {
  const { tokenHash, revokedAt, expiresAt } = authSessions
  const now = isoNow()
  const valid = current
    .select({ tokenHash })
    .from(authSessions)
    .where(and(isNull(revokedAt), gt(expiresAt, now)))
  const hashes = valid.all().map(session => session.tokenHash)
  restored
    .update(authSessions)
    .set({ revokedAt: now })
    .where(and(isNull(revokedAt), notInArray(tokenHash, hashes)))
    .run()
}
