import { eq } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import { currentWebRequest, type Db, prepared, type Slot } from '#main/runtime/index.ts'
import { ActingUserRepository, type Operator } from './acting-user-repository.ts'
import { SYSTEM_USER } from './system-user.ts'
import { users } from './tables.ts'

const selectPasswordHash = prepared((db, id: Slot<string>) =>
  db.select({ passwordHash: users.passwordHash }).from(users).where(eq(users.id, id)),
)

/**
 * The acting user on the desktop when nobody has signed in: the shop's only active user, who stays signed in when
 * others are added. After a sign-out there is none. Kept in memory, so it ends with the application.
 */
export class DeviceOperator {
  readonly #db: Db
  readonly #actingUsers: ActingUserRepository
  /** Like a stored session, it ends when its user is disabled or gets a new password. */
  #session: Operator | undefined
  #isSignedOut = false

  constructor(db: Db) {
    this.#db = db
    this.#actingUsers = new ActingUserRepository(db)
  }

  resolve(): AuthenticatedUser | null {
    const [first, second] = this.#actingUsers.listOperators()
    if (!first) return SYSTEM_USER
    if (this.#isSignedOut) return null
    if (!second) {
      // opened while there is one user, so that no code that adds or enables a second has to do it
      this.#session = first
      return this.#actingUsers.findActive(first.userId) ?? null
    }
    const user = this.#session && this.#userOf(this.#session)
    if (!user) this.#session = undefined
    return user ?? null
  }

  noteSignIn(): void {
    this.#endSession({ isSignedOut: false })
  }

  noteSignOut(): void {
    this.#endSession({ isSignedOut: true })
  }

  #endSession({ isSignedOut }: { isSignedOut: boolean }): void {
    if (currentWebRequest()) return // a browser's session has nothing to do with the desktop
    this.#session = undefined
    this.#isSignedOut = isSignedOut
  }

  #userOf({ userId, passwordHash }: Operator): AuthenticatedUser | undefined {
    return passwordHash === this.#passwordHashOf(userId) ? this.#actingUsers.findActive(userId) : undefined
  }

  #passwordHashOf(userId: string): string | undefined {
    return selectPasswordHash.get(this.#db, userId)?.passwordHash
  }
}
