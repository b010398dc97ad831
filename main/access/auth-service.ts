/*
 * Turns checked credentials, a newly created administrator or a saved session into a signed-in
 * user, and ends that state again. A login verifies the password first and then makes its writes
 * in one transaction, which also opens the session. The desktop operator is told of a change only
 * once the database step is over, so a rolled-back sign-in leaves it as it was. Damage to the
 * database is tolerated where a user would otherwise be stuck: when restoring a session, and when
 * signing out.
 */
import type { AuthenticatedUser, LoginInput } from '#contract/access.ts'
import { AuthDomainError } from '#contract/domain-error.ts'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import {
  type Db,
  isDamage,
  isDiskFull,
  isoNow,
  orNotFound,
  recordError,
  requirePermission,
  type Tx,
  unlessDamaged,
} from '#main/runtime/index.ts'
import { ActingUserRepository } from './acting-user-repository.ts'
import type { AuthorizationService } from './authorization-service.ts'
import type { BootstrapService, FirstAdministrator } from './bootstrap-service.ts'
import { CredentialCheck } from './credential-check.ts'
import type { DeviceOperator } from './device-operator.ts'
import { recordChange } from './record-change.ts'
import { recordSignIn } from './record-sign-in.ts'
import type { SessionService } from './session-service.ts'
import { UserRepository } from './user-repository.ts'

interface Services {
  readonly authorization: AuthorizationService
  readonly bootstrap: BootstrapService
  readonly operator: DeviceOperator
  readonly sessions: SessionService
  /**
   * Called after the commit that opens a session and at the end of a sign-out, but not when a
   * saved session is restored.
   */
  readonly onUserChange?: (() => void) | undefined
}

/** A sign-in writes to random places of large indexes, so with some luck it avoids a damaged one. */
const TRIES = 3

/** Sign-in, sign-out, and restoring a saved session. */
export class AuthService {
  readonly #db: Db
  readonly #users: UserRepository
  readonly #actingUsers: ActingUserRepository
  readonly #services: Services
  readonly #credentials: CredentialCheck

  constructor(db: Db, services: Services) {
    this.#db = db
    this.#users = new UserRepository(db)
    this.#actingUsers = new ActingUserRepository(db)
    this.#services = services
    this.#credentials = new CredentialCheck(db)
  }

  /**
   * The account is committed before the session gets its own transaction. If opening the session
   * fails, the administrator exists all the same and the normal login applies.
   */
  async createAdministrator(input: FirstAdministrator): Promise<AuthenticatedUser> {
    const user = await this.#services.bootstrap.createAdministrator(input)
    this.#db.transaction(tx => this.#openSession(tx, user.id))
    return user
  }

  async login(input: LoginInput): Promise<AuthenticatedUser> {
    try {
      // The await matters: without it, a rejected promise would leave the try block before the
      // catch could translate a full disk.
      return await this.#signIn(input)
    } catch (failure) {
      // no fault of what was typed, which the sign-in page would otherwise blame
      if (isDiskFull(failure)) throw new AuthDomainError('DATABASE_UNAVAILABLE', failureMessages.diskFull)
      throw failure
    }
  }

  async #signIn(input: LoginInput): Promise<AuthenticatedUser> {
    const { id } = await this.#credentials.accountOf(input)
    // The right is checked on the result, outside the transaction. A throw inside would roll back
    // the 'forbidden' record that #enter has just written.
    return requirePermission(
      this.#db.transaction(tx => this.#enter(tx, id)),
      'auth.login',
    )
  }

  /**
   * Runs inside the caller's transaction, after the password has proved right. That is why the
   * failure count is reset even for a user who lacks 'auth.login', who then gets an audit record
   * but no session. An account disabled since the password check stops at orNotFound, and the
   * update is undone with it.
   */
  #enter(tx: Tx, id: string): AuthenticatedUser {
    const lastLoginAt = isoNow()
    this.#users.update(tx, id, { failedLoginCount: 0, lockedUntil: null, lastLoginAt })
    const user = orNotFound(this.#actingUsers.findActive(id))
    const isAllowed = user.permissions.includes('auth.login')
    recordSignIn(tx, isAllowed ? 'success' : 'forbidden', user)
    if (isAllowed) this.#openSession(tx, id)
    return user
  }

  /** The names of those with this right whom no damage to the database keeps from signing in. */
  whoCanSignIn(right: PermissionKey): string[] {
    // If even the list of names can't be read, the result is empty. Each account is then read on
    // its own, so damage in one drops that name and keeps the others.
    const usernames = unlessDamaged(() => this.#users.listUsernames()) ?? []
    return usernames.flatMap(username => {
      const user = unlessDamaged(() => {
        const account = this.#users.findByUsername(username)
        return account && this.#actingUsers.findActive(account.id)
      })
      const mayAll = (['auth.login', right] as const).every(key => user?.permissions.includes(key))
      return user && mayAll && this.#canEnter(user.id) ? [user.displayName] : []
    })
  }

  /** Signs in and takes it back. */
  #canEnter(id: string): boolean {
    // Thrown on purpose to roll the trial back. Callbacks waiting for the commit don't run either,
    // so the desktop operator hears nothing of it.
    const takenBack = new Error('The sign-in was only tried')
    // Damage on the first two tries and none on the third still gives true; damage on all three
    // gives false.
    for (let tries = 0; tries < TRIES; tries++)
      try {
        this.#db.transaction(tx => {
          this.#enter(tx, id)
          throw takenBack
        })
      } catch (failure) {
        // The planned error lands here once all writes have worked. Other failures that aren't
        // damage count as a yes too, because only damage is being asked about.
        if (!isDamage(failure)) return true
      }
    return false
  }

  restore(): AuthenticatedUser | null {
    try {
      return this.#restore()
    } catch (failure) {
      // where the saved session can't be read, a sign-in may still work
      if (!isDamage(failure)) throw failure
      recordError('auth.session', failure)
      return null
    }
  }

  /**
   * Without a saved user id, nothing is written. If the user is no longer active, the sessions are
   * revoked without an audit record, as there is no actor to name. A user who lacks the right
   * loses the sessions too, and that refusal is recorded.
   */
  #restore(): AuthenticatedUser | null {
    const { operator, sessions } = this.#services
    const userId = sessions.restore()
    if (!userId) return null
    const user = this.#actingUsers.findActive(userId)
    const isAllowed = user?.permissions.includes('auth.session.restore')
    this.#db.transaction(tx => {
      if (!isAllowed) sessions.revokeForUser(tx, userId)
      if (user)
        recordChange(tx, {
          actor: user,
          action: isAllowed ? 'auth.session.restore' : 'auth.session.restore.forbidden',
          entity: 'AuthSession',
          metadata: { persisted: true },
        })
    })
    if (user && isAllowed) {
      operator.noteSignIn()
      return user
    }
    sessions.clearLocalSession()
    return null
  }

  logout(): void {
    const { authorization, operator, sessions, onUserChange } = this.#services
    try {
      // Read before the session is revoked, since afterwards it could no longer tell who is
      // signing out.
      const user = authorization.getAuthenticatedUser()
      this.#db.transaction(tx => {
        sessions.revokeCurrent(tx)
        if (user) recordChange(tx, { actor: user, action: 'auth.logout', entity: 'AuthSession' })
      })
    } catch (failure) {
      // nobody stays signed in because nothing can be written: without its token, the session is of no use
      if (!isDiskFull(failure) && !isDamage(failure)) throw failure
      recordError('auth.session', failure)
    }
    // Reached after a full disk or damage as well as after success; any other failure has already
    // left the method.
    sessions.clearLocalSession()
    operator.noteSignOut()
    onUserChange?.()
  }

  #openSession(tx: Tx, userId: string): void {
    const { operator, sessions, onUserChange } = this.#services
    sessions.create(tx, userId)
    // Delayed until the commit, because a rollback can't undo what is kept in memory.
    tx.afterCommit(() => {
      operator.noteSignIn()
      onUserChange?.()
    })
  }
}
