import { and, eq, isNull, type SQL, sql } from 'drizzle-orm'
import { isoNow, type Reader, type Tx } from '#main/runtime/index.ts'
import { authSessions } from './tables.ts'

/** Sessions end, by revocation or by time, and stay ended; none is prolonged or deleted. */
export class SessionRepository {
  readonly #db: Reader

  constructor(db: Reader) {
    this.#db = db
  }

  /** The user of the session, while it is valid. Plain SQL, since every request asks. */
  findUserId(tokenHash: string, now: Date): string | undefined {
    const session = this.#db.get<{ userId: string } | undefined>(sql`
      SELECT "userId" FROM "AuthSession"
      WHERE "tokenHash" = ${tokenHash} AND "revokedAt" IS NULL AND "expiresAt" > ${now.toISOString()}`)
    return session?.userId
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
