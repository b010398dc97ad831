/*
 * Stores sessions under the hash of their token and finds the user of a valid one. Lookups use the
 * repository's reader, while changes run in the caller's transaction.
 */
import { and, eq, gt, isNull, type SQL } from 'drizzle-orm'
import { isoNow, prepared, type Reader, type Slot, type Tx } from '#main/runtime/index.ts'
import { authSessions } from './tables.ts'

/**
 * The times are compared as ISO text, which follows time order as long as both have the same
 * format. The comparison is strict: a session that expires at 12:00:00.000 is no longer valid at
 * that very moment.
 */
const selectValid = prepared((db, tokenHash: Slot<string>, now: Slot<string>) => {
  const { userId, revokedAt, expiresAt } = authSessions
  return db
    .select({ userId })
    .from(authSessions)
    .where(and(eq(authSessions.tokenHash, tokenHash), isNull(revokedAt), gt(expiresAt, now)))
})

/** Sessions end by revocation or expiry; they are never extended or deleted. */
export class SessionRepository {
  readonly #db: Reader

  constructor(db: Reader) {
    this.#db = db
  }

  /** The user of the session, while it is valid. */
  findUserId(tokenHash: string): string | undefined {
    return selectValid.get(this.#db, tokenHash, isoNow())?.userId
  }

  create(tx: Tx, session: typeof authSessions.$inferInsert): void {
    tx.insert(authSessions).values(session).run()
  }

  touch(tx: Tx, tokenHash: string): void {
    tx.update(authSessions).set({ lastUsedAt: isoNow() }).where(eq(authSessions.tokenHash, tokenHash)).run()
  }

  revoke(tx: Tx, tokenHash: string): void {
    this.#revoke(tx, eq(authSessions.tokenHash, tokenHash))
  }

  revokeForDevice(tx: Tx, deviceLabel: string): void {
    this.#revoke(tx, eq(authSessions.deviceLabel, deviceLabel))
  }

  revokeForUser(tx: Tx, userId: string): void {
    this.#revoke(tx, eq(authSessions.userId, userId))
  }

  /**
   * Sessions already revoked are skipped, so they keep the time of their first revocation. If
   * nothing matches, nothing happens.
   */
  #revoke(tx: Tx, which: SQL): void {
    tx.update(authSessions)
      .set({ revokedAt: isoNow() })
      .where(and(which, isNull(authSessions.revokedAt)))
      .run()
  }
}
