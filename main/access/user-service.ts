/*
 * Administers user accounts: lists, creates, edits, enables, disables and gives roles. Each change
 * runs its checks, its writes and its audit record in one transaction, so a refusal at any step
 * leaves nothing behind. Only an administrator may grant the administrator role, or edit, disable
 * or demote an account that holds it, and the last active one can't be disabled or demoted. A new
 * password and a disabling also revoke the user's sessions.
 */
import { ONLINE_PLATFORM_USERNAME } from '#common/online-platform-user.ts'
import type {
  AssignRolesInput,
  AuthenticatedUser,
  CreateUserInput,
  SafeUserSummary,
  UpdateUserInput,
  UserListQuery,
  UserListResult,
} from '#contract/access.ts'
import { AuthDomainError, notFound, refusal } from '#contract/domain-error.ts'
import { accessMessages } from '#contract/messages/access-messages.ts'
import type { Db } from '#main/runtime/index.ts'
import { isAdministrator } from './administrator.ts'
import { hashPassword } from './password.ts'
import { recordChange } from './record-change.ts'
import { RoleRepository, type RoleWithPermissions } from './role-repository.ts'
import { mapSafeUser } from './safe-user.ts'
import { SessionRepository } from './session-repository.ts'
import { storedUserId } from './system-user.ts'
import { UserRepository, type UserWithRoles } from './user-repository.ts'
import { normalizeUsername } from './username.ts'

export class UserService {
  readonly #db: Db
  readonly #users: UserRepository
  readonly #roles: RoleRepository
  readonly #sessions: SessionRepository

  /**
   * The repositories share the handle that opens the transactions, so their reads inside one see
   * its writes.
   */
  constructor(db: Db) {
    this.#db = db
    this.#users = new UserRepository(db)
    this.#roles = new RoleRepository(db)
    this.#sessions = new SessionRepository(db)
  }

  list(query: UserListQuery): UserListResult {
    const { page, pageSize } = query
    return {
      items: this.#users.list(query).map(mapSafeUser),
      total: this.#users.count(query),
      page,
      pageSize,
    }
  }

  async create(input: CreateUserInput, actor: AuthenticatedUser): Promise<SafeUserSummary> {
    const { password, roleIds, ...fields } = input
    const { displayName } = fields
    const username = normalizeUsername(fields.username)
    // Hashed before the transaction opens, because its callback is synchronous and can't await.
    const passwordHash = await hashPassword(password)
    return this.#db.transaction(tx => {
      // Checked after the hashing, inside the transaction: another request may have taken the name
      // in the meantime.
      this.#refuseTakenName(username)
      this.#assignableRoles(roleIds, actor)
      // The user goes in first, since the role links need its id.
      const { id } = this.#users.create(tx, { ...fields, username, passwordHash })
      const user = this.#users.replaceRoles(tx, id, roleIds, storedUserId(actor))
      // The password and its hash stay out of the audit record.
      recordChange(tx, {
        actor,
        action: 'user.create',
        entity: 'User',
        entityId: id,
        newValue: { username, displayName, roleIds },
      })
      return mapSafeUser(user)
    })
  }

  async update(input: UpdateUserInput, actor: AuthenticatedUser): Promise<SafeUserSummary> {
    const { userId, password, ...fields } = input
    const { displayName } = fields
    const username = normalizeUsername(fields.username)
    // Without a password there is no hash, and then the sessions stay valid and the change is
    // recorded as a plain update.
    const passwordHash = password === undefined ? undefined : await hashPassword(password)
    return this.#db.transaction(tx => {
      const before = this.#existing(userId)
      refuseForeignAdministrator(before, actor)
      // Passing the user's own id lets an edit keep the present name.
      this.#refuseTakenName(username, userId)
      const user = this.#users.update(tx, userId, { ...fields, username, passwordHash })
      // Sessions that were opened with the old password end together with it.
      if (passwordHash) this.#sessions.revokeForUser(tx, userId)
      // A new password decides the action's name even if the names changed as well; the values
      // show those in either case.
      recordChange(tx, {
        actor,
        action: passwordHash ? 'user.password.change' : 'user.update',
        entity: 'User',
        entityId: userId,
        oldValue: { username: before.username, displayName: before.displayName },
        newValue: { username, displayName },
      })
      return mapSafeUser(user)
    })
  }

  setActive(userId: string, isActive: boolean, actor: AuthenticatedUser): SafeUserSummary {
    return this.#db.transaction(tx => {
      const before = this.#existing(userId)
      if (!isActive) {
        // Nobody can shut themselves out, not even one administrator among several.
        if (userId === actor.id) throw new AuthDomainError('AUTH_FORBIDDEN', accessMessages.disablingOneself)
        // The online platform's account is recognised by its user name, whatever roles it holds.
        if (before.username === ONLINE_PLATFORM_USERNAME) throw refusal(accessMessages.disablingPlatformUser)
        this.#refuseLosingAdministrator(before, actor)
        this.#sessions.revokeForUser(tx, userId)
      }
      const user = this.#users.update(tx, userId, { isActive })
      recordChange(tx, {
        actor,
        action: isActive ? 'user.enable' : 'user.disable',
        entity: 'User',
        entityId: userId,
        oldValue: { isActive: before.isActive },
        newValue: { isActive },
      })
      return mapSafeUser(user)
    })
  }

  /**
   * The given roles replace those held before; they are not added to them.
   */
  assignRoles({ userId, roleIds }: AssignRolesInput, actor: AuthenticatedUser): SafeUserSummary {
    return this.#db.transaction(tx => {
      const before = this.#existing(userId)
      const roles = this.#assignableRoles(roleIds, actor)
      // Only a set without the administrator role can demote someone. The sole administrator may
      // thus be given the cashier role as well, as long as the administrator role is in the list
      // too.
      if (!isAdministrator({ roles })) this.#refuseLosingAdministrator(before, actor)
      // `before` was read ahead of this, so the audit record below can still tell the old roles.
      const user = this.#users.replaceRoles(tx, userId, roleIds, storedUserId(actor))
      recordChange(tx, {
        actor,
        action: 'user.roles.assign',
        entity: 'User',
        entityId: userId,
        oldValue: { roleIds: before.roles.map(role => role.id) },
        newValue: { roleIds },
      })
      return mapSafeUser(user)
    })
  }

  #existing(userId: string): UserWithRoles {
    const user = this.#users.findById(userId)
    if (!user) throw notFound(accessMessages.userNotFound)
    return user
  }

  /**
   * Expects a normalised name, as that is the form it is compared in. Without `exceptFor` any
   * holder is a conflict.
   */
  #refuseTakenName(username: string, exceptFor?: string): void {
    const holder = this.#users.findByUsername(username)
    if (holder && holder.id !== exceptFor) throw refusal(accessMessages.usernameTaken, { field: 'username' })
  }

  /** Loads the roles; refuses duplicates, inactive roles and those that the actor may not assign. */
  #assignableRoles(roleIds: readonly string[], actor: AuthenticatedUser): RoleWithPermissions[] {
    const roles = this.#roles.findByIds(roleIds)
    // Fewer roles than ids means that an id is unknown or repeated: three ids of which one is
    // unknown load two roles, and 2 < 3 refuses the whole list.
    if (roles.length < roleIds.length || roles.some(role => !role.isActive))
      throw notFound(accessMessages.rolesUnavailable)
    if (isAdministrator({ roles }) && !isAdministrator(actor))
      throw new AuthDomainError('AUTH_FORBIDDEN', accessMessages.administratorRole)
    return roles
  }

  /** Call before disabling or demoting a user: the last active administrator must stay. */
  #refuseLosingAdministrator(user: UserWithRoles, actor: AuthenticatedUser): void {
    // An active administrator is part of the count, so a count of 1 means this very user. An
    // inactive one isn't counted, and disabling or demoting it takes nothing away. As this check
    // comes first, an actor who is no administrator also gets `AUTH_LAST_ADMIN` for the last one.
    if (user.isActive && isAdministrator(user) && this.#users.countActiveAdministrators() <= 1)
      throw new AuthDomainError('AUTH_LAST_ADMIN')
    refuseForeignAdministrator(user, actor)
  }
}

/**
 * Stands apart from the check for the last administrator because `update` needs it alone: an edit
 * of names or password takes no role away.
 */
function refuseForeignAdministrator(user: UserWithRoles, actor: AuthenticatedUser): void {
  if (isAdministrator(user) && !isAdministrator(actor))
    throw new AuthDomainError('AUTH_FORBIDDEN', accessMessages.administratorAccount)
}
