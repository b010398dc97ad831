import type { LoginInput } from '#contract/access.ts'
import { AuthDomainError } from '#contract/domain-error.ts'
import { type Db, isoNow } from '#main/runtime/index.ts'
import { countFailedPassword } from './count-failed-password.ts'
import { verifyPassword } from './password.ts'
import { recordSignIn } from './record-sign-in.ts'
import { type User, UserRepository } from './user-repository.ts'
import { normalizeUsername } from './username.ts'

const invalidCredentials = () => new AuthDomainError('AUTH_INVALID_CREDENTIALS')
const accountLocked = () => new AuthDomainError('AUTH_LOCKED')

/** Verifies user name and password. Every refusal writes an audit record. */
export class CredentialCheck {
  readonly #db: Db
  readonly #users: UserRepository

  constructor(db: Db) {
    this.#db = db
    this.#users = new UserRepository(db)
  }

  async accountOf(input: LoginInput): Promise<User> {
    const username = normalizeUsername(input.username)
    const passwordHash = this.#openAccount(username)?.passwordHash
    // also for an unknown name: a quicker refusal would tell which names exist
    const matches = await verifyPassword(input.password, passwordHash)
    // read again: concurrent attempts may have locked the account while the password was being verified
    const account = this.#openAccount(username)
    if (!account) {
      this.#db.transaction(tx => recordSignIn(tx, 'invalid', null, { username }))
      throw invalidCredentials()
    }
    if (!matches || account.passwordHash !== passwordHash) throw this.#failure(account)
    return account
  }

  /** Refuses an account that is disabled or locked. */
  #openAccount(username: string): User | undefined {
    const account = this.#users.findByUsername(username)
    if (!account) return undefined
    if (!account.isActive) {
      this.#db.transaction(tx => recordSignIn(tx, 'disabled', account))
      throw new AuthDomainError('AUTH_DISABLED')
    }
    if (account.lockedUntil && account.lockedUntil > isoNow()) {
      this.#db.transaction(tx => recordSignIn(tx, 'locked', account))
      throw accountLocked()
    }
    return account
  }

  #failure(account: User): AuthDomainError {
    const isLocked = this.#db.transaction(tx => {
      const isLocked = countFailedPassword(tx, account.id)
      recordSignIn(tx, isLocked ? 'locked' : 'invalid', account)
      return isLocked
    })
    return isLocked ? accountLocked() : invalidCredentials()
  }
}
