import type { Db, Tx } from '#main/runtime/index.ts'
import { PERMISSIONS, SYSTEM_ROLE_DEFINITIONS, type SystemRoleDefinition } from './permission-catalog.ts'
import { PermissionRepository } from './permission-repository.ts'
import { RoleRepository } from './role-repository.ts'
import { permissions } from './tables.ts'

/**
 * Brings the catalog and the built-in roles in the database to what this build says, whatever was changed
 * there. It runs at every start, so it writes only what differs.
 */
export function seedSystemAccess(db: Db): void {
  db.transaction(tx => {
    const idOf = seedPermissions(tx)
    const roles = new RoleRepository(tx)
    for (const definition of SYSTEM_ROLE_DEFINITIONS) seedRole(tx, roles, definition, idOf)
  })
}

function seedPermissions(tx: Tx): ReadonlyMap<string, string> {
  const catalog = new PermissionRepository(tx)
  const stored = new Map(catalog.list().map(row => [row.key, row]))
  const changed = PERMISSIONS.filter(({ key, description, group }) => {
    const row = stored.get(key)
    return row?.description !== description || row.group !== group
  })
  for (const { key, description, group } of changed)
    tx.insert(permissions)
      .values({ key, description, group })
      .onConflictDoUpdate({ target: permissions.key, set: { description, group } })
      .run()
  const rows = changed.length > 0 ? catalog.list() : [...stored.values()]
  return new Map(rows.map(row => [row.key, row.id]))
}

function seedRole(
  tx: Tx,
  roles: RoleRepository,
  { key, name, description, permissionKeys }: SystemRoleDefinition,
  idOf: ReadonlyMap<string, string>,
): void {
  const fields = { name, description, isSystem: true, isActive: true }
  const stored = roles.findByKey(key)
  const isCurrent =
    stored?.name === name && stored.description === description && stored.isSystem && stored.isActive
  const role = isCurrent
    ? stored
    : stored
      ? roles.update(tx, stored.id, fields)
      : roles.create(tx, { key, ...fields })
  const defined = new Set<string>(permissionKeys)
  const linked = new Set(role.storedKeys?.split(','))
  if (defined.symmetricDifference(linked).size === 0) return
  roles.replacePermissions(
    tx,
    role.id,
    [...defined].flatMap(each => idOf.get(each) ?? []),
    null,
  )
}
