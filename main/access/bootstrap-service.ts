/*
 * Creates the first administrator of a shop and reports whether one is still needed. A stored
 * setting and the number of active administrators form the gate, which is checked before and after
 * the slow password hash. The administrator role has to exist by then, or creation is refused.
 */
import type { AuthenticatedUser, BootstrapStatus } from '#contract/access.ts'
import { AuthDomainError } from '#contract/domain-error.ts'
import { type Db, mustExist, SettingsRepository } from '#main/runtime/index.ts'
import { ActingUserRepository } from './acting-user-repository.ts'
import { ADMINISTRATOR } from './administrator.ts'
import { hashPassword } from './password.ts'
import { recordChange } from './record-change.ts'
import { RoleRepository } from './role-repository.ts'
import { seedSystemAccess } from './seed-system-access.ts'
import { UserRepository } from './user-repository.ts'
import { normalizeUsername } from './username.ts'

const BOOTSTRAP_SETTING = 'auth.bootstrap.completed'

export interface FirstAdministrator {
  readonly username: string
  readonly displayName: string
  readonly password: string
}

/** Sets up a new shop so that somebody can sign in. */
export class BootstrapService {
  readonly #db: Db
  readonly #users: UserRepository
  readonly #roles: RoleRepository
  readonly #actingUsers: ActingUserRepository
  readonly #settings: SettingsRepository

  constructor(db: Db) {
    this.#db = db
    this.#users = new UserRepository(db)
    this.#roles = new RoleRepository(db)
    this.#actingUsers = new ActingUserRepository(db)
    this.#settings = new SettingsRepository(db)
  }

  seedSystemAccess(): void {
    seedSystemAccess(this.#db)
  }

  status(): BootstrapStatus {
    const isCompleted = this.#settings.get(BOOTSTRAP_SETTING) === 'true'
    // Either condition closes the gate. Once the setting is stored, disabling every administrator
    // doesn't open it again.
    return { required: !isCompleted && this.#users.countActiveAdministrators() === 0 }
  }

  async createAdministrator(input: FirstAdministrator): Promise<AuthenticatedUser> {
    // Spares the cost of a hash when the answer is already no.
    this.#refuseWhenClosed()
    // Awaited before the transaction opens, because the transaction's callback runs without a
    // pause.
    const passwordHash = await hashPassword(input.password)
    return this.#db.transaction(tx => {
      this.#refuseWhenClosed() // another request may have been faster
      const role = this.#roles.findByKey(ADMINISTRATOR)
      if (!role) throw new AuthDomainError('DATABASE_UNAVAILABLE')
      const username = normalizeUsername(input.username)
      const displayName = input.displayName.trim()
      const user = this.#users.create(tx, { username, displayName, passwordHash })
      this.#users.replaceRoles(tx, user.id, [role.id], null)
      // Stored together with the account, so a failure leaves neither a closed gate without an
      // administrator nor the reverse.
      this.#settings.set(tx, BOOTSTRAP_SETTING, 'true')
      recordChange(tx, {
        actor: user,
        action: 'bootstrap.completed',
        entity: 'User',
        entityId: user.id,
        newValue: { username, role: ADMINISTRATOR },
      })
      // Read only after the role is assigned, so that the returned user carries the permissions of
      // that role.
      return mustExist(this.#actingUsers.findActive(user.id))
    })
  }

  #refuseWhenClosed(): void {
    if (!this.status().required) throw new AuthDomainError('AUTH_BOOTSTRAP_CLOSED')
  }
}
