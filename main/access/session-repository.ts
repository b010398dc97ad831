import { and, eq, isNull, type SQL, sql } from 'drizzle-orm'
import { isoNow, type Reader, type Tx } from '#main/runtime/index.ts'
import { authSessions } from './tables.ts'

/** Sessions end, by revocation or by time, and stay ended; none is prolonged or deleted. */
export class SessionRepository {
  readonly #valid

  constructor(db: Reader) {
    this.#valid = db
      .select({ userId: authSessions.userId })
      .from(authSessions)
      .where(
        sql`${authSessions.tokenHash} = ${sql.placeholder('tokenHash')}
          AND ${authSessions.revokedAt} IS NULL AND ${authSessions.expiresAt} > ${sql.placeholder('now')}`,
      )
      .prepare()
  }

  /** The user of the session, while it is valid. */
  findUserId(tokenHash: string, now: Date): string | undefined {
    return this.#valid.get({ tokenHash, now: now.toISOString() })?.userId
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

  revokeForUser(tx: Tx, userId: string): void {
    this.#revoke(tx, eq(authSessions.userId, userId))
  }

  #revoke(tx: Tx, which: SQL): void {
    tx.update(authSessions)
      .set({ revokedAt: isoNow() })
      .where(and(which, isNull(authSessions.revokedAt)))
      .run()
  }
}
