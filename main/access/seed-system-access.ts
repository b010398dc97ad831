/*
 * Compares the stored permissions and built-in roles with the definitions, and on any difference
 * writes all of them again in one transaction. Permissions go first, because linking them to a
 * role needs their ids. Rows with other keys are left as they are.
 */
import type { Db, Reader } from '#main/runtime/index.ts'
import { PERMISSIONS, SYSTEM_ROLE_DEFINITIONS } from './permission-catalog.ts'
import { PermissionRepository } from './permission-repository.ts'
import { RoleRepository } from './role-repository.ts'

/**
 * Resets the permission catalog and the built-in roles to this build's definitions. It runs at every start, and
 * usually has nothing to write.
 */
export function seedSystemAccess(db: Db): void {
  db.transaction(tx => {
    if (hasCatalog(tx) && hasSystemRoles(tx)) return
    // Built on `tx`, so that the lookups below find the permissions just written.
    const permissions = new PermissionRepository(tx)
    for (const permission of PERMISSIONS) permissions.upsert(tx, permission)
    const roles = new RoleRepository(tx)
    for (const { permissionKeys, ...definition } of SYSTEM_ROLE_DEFINITIONS) {
      const role = roles.upsert(tx, { ...definition, isSystem: true, isActive: true })
      const ids = permissions.findByKeys(permissionKeys).map(permission => permission.id)
      roles.replacePermissions(tx, role.id, ids, null)
    }
  })
}

function hasCatalog(db: Reader): boolean {
  const rows = new PermissionRepository(db).list()
  const stored = new Map(rows.map(row => [row.key, row]))
  return PERMISSIONS.every(({ key, description, group }) => {
    const row = stored.get(key)
    return row?.description === description && row.group === group
  })
}

function hasSystemRoles(db: Reader): boolean {
  // A built-in role that was disabled counts as missing here, which makes the seeding activate it
  // again.
  const rows = new RoleRepository(db).list().filter(role => role.isSystem && role.isActive)
  const stored = new Map(rows.map(row => [row.key, row]))
  return SYSTEM_ROLE_DEFINITIONS.every(({ key, name, description, permissionKeys }) => {
    const row = stored.get(key)
    // Without a row or keys the set is empty. The symmetric difference finds missing and surplus
    // keys alike: a and b stored against b and c defined leaves a and c, so size 2.
    const linked = new Set<string>(row?.storedKeys?.split(','))
    return (
      row?.name === name &&
      row.description === description &&
      linked.symmetricDifference(new Set(permissionKeys)).size === 0
    )
  })
}
