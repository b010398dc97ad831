/*
 * Lists, creates and changes roles, and returns them in the form made by `mapSafeRole`. Each
 * change shares one transaction with its audit record, so a failure in either undoes both. Changes
 * to an existing role first pass `#customRole`, which refuses unknown and built-in ones. The
 * methods don't check what `actor` may do; they use it for the audit record and as the assigner of
 * permissions.
 */
import type {
  AuthenticatedUser,
  CreateRoleInput,
  PermissionDefinition,
  SafeRoleSummary,
  UpdateRoleInput,
  UpdateRolePermissionsInput,
} from '#contract/access.ts'
import { AuthDomainError, notFound, refusal } from '#contract/domain-error.ts'
import { accessMessages } from '#contract/messages/access-messages.ts'
import { asPermissionKey } from '#contract/permissions.ts'
import type { Db } from '#main/runtime/index.ts'
import { PermissionRepository } from './permission-repository.ts'
import { recordChange } from './record-change.ts'
import { RoleRepository, type RoleWithPermissions } from './role-repository.ts'
import { mapSafeRole } from './safe-role.ts'
import { storedUserId } from './system-user.ts'

export class RoleService {
  readonly #db: Db
  readonly #roles: RoleRepository
  readonly #permissions: PermissionRepository

  constructor(db: Db) {
    this.#db = db
    this.#roles = new RoleRepository(db)
    this.#permissions = new PermissionRepository(db)
  }

  list(): SafeRoleSummary[] {
    return this.#roles.list().map(mapSafeRole)
  }

  listPermissions(): PermissionDefinition[] {
    return this.#permissions.list().flatMap(({ key: stored, description, group }) => {
      // A stored permission whose key `asPermissionKey` doesn't accept drops out, because
      // `flatMap` flattens the empty array away.
      const key = asPermissionKey(stored)
      return key ? { key, description, group } : []
    })
  }

  create(input: CreateRoleInput, actor: AuthenticatedUser): SafeRoleSummary {
    const { key, name } = input
    return this.#db.transaction(tx => {
      // Looked up first, so that a taken key gets its own message instead of failing in the
      // insert. An inactive role still holds its key.
      if (this.#roles.findByKey(key)) throw refusal(accessMessages.roleKeyTaken)
      const role = this.#roles.create(tx, input)
      recordChange(tx, {
        actor,
        action: 'role.create',
        entity: 'Role',
        entityId: role.id,
        newValue: { key, name },
      })
      return mapSafeRole(role)
    })
  }

  update(input: UpdateRoleInput, actor: AuthenticatedUser): SafeRoleSummary {
    const { roleId, ...fields } = input
    const { name, description, isActive } = fields
    return this.#db.transaction(tx => {
      // Read before the update, both to refuse a protected role before anything is written and to
      // have the old values for the audit record.
      const before = this.#customRole(roleId)
      const role = this.#roles.update(tx, roleId, fields)
      recordChange(tx, {
        actor,
        action: 'role.update',
        entity: 'Role',
        entityId: roleId,
        oldValue: { name: before.name, description: before.description, isActive: before.isActive },
        newValue: { name, description, isActive },
      })
      return mapSafeRole(role)
    })
  }

  /**
   * Assignments and permission links stay, so `update` with `isActive: true` brings the role back
   * as it was. Disabling an inactive role is no error; the record then has false as both old and
   * new value.
   */
  disable(roleId: string, actor: AuthenticatedUser): SafeRoleSummary {
    return this.#db.transaction(tx => {
      const before = this.#customRole(roleId)
      const role = this.#roles.update(tx, roleId, { isActive: false })
      recordChange(tx, {
        actor,
        action: 'role.disable',
        entity: 'Role',
        entityId: roleId,
        oldValue: { isActive: before.isActive },
        newValue: { isActive: false },
      })
      return mapSafeRole(role)
    })
  }

  updatePermissions(input: UpdateRolePermissionsInput, actor: AuthenticatedUser): SafeRoleSummary {
    const { roleId, permissionKeys } = input
    return this.#db.transaction(tx => {
      // Mapped while the old links are still in place, since the audit record needs the old keys.
      const before = mapSafeRole(this.#customRole(roleId))
      // An unknown key gives no row, so fewer rows than keys come back. Two keys of which one is
      // unknown give one row, and 1 < 2 refuses the whole change before a link is touched.
      const permissions = this.#permissions.findByKeys(permissionKeys)
      // a key named twice is refused as well
      if (permissions.length < permissionKeys.length) throw refusal(accessMessages.permissionsUnavailable)
      const ids = permissions.map(permission => permission.id)
      const role = this.#roles.replacePermissions(tx, roleId, ids, storedUserId(actor))
      recordChange(tx, {
        actor,
        action: 'role.permissions.update',
        entity: 'Role',
        entityId: roleId,
        oldValue: { permissionKeys: before.permissionKeys },
        newValue: { permissionKeys },
      })
      return mapSafeRole(role)
    })
  }

  /** The built-in roles belong to the build, not to the shop. */
  #customRole(roleId: string): RoleWithPermissions {
    // An unknown id is reported as not found; only an existing role can be reported as protected.
    const role = this.#roles.findById(roleId)
    if (!role) throw notFound(accessMessages.roleNotFound)
    if (role.isSystem) throw new AuthDomainError('AUTH_ROLE_PROTECTED')
    return role
  }
}
