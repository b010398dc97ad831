import { sql } from 'drizzle-orm'
import type { Db, Reader } from '#main/runtime/index.ts'
import { PERMISSIONS, SYSTEM_ROLE_DEFINITIONS } from './permission-catalog.ts'
import { permissionKeysOfRole } from './permission-keys.ts'
import { PermissionRepository } from './permission-repository.ts'
import { RoleRepository } from './role-repository.ts'

/**
 * Brings the catalog and the built-in roles in the database to what this build says, whatever was changed
 * there. It runs at every start, where there is usually nothing to write.
 */
export function seedSystemAccess(db: Db): void {
  db.transaction(tx => {
    if (hasCatalog(tx) && hasSystemRoles(tx)) return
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

// The two checks read with plain SQL: the first use of a built query alone takes longer than both.

function hasCatalog(db: Reader): boolean {
  const rows = db.all<{ key: string; description: string; group: string }>(
    sql`SELECT "key", "description", "group" FROM "Permission"`,
  )
  const stored = new Map(rows.map(row => [row.key, row]))
  return PERMISSIONS.every(({ key, description, group }) => {
    const row = stored.get(key)
    return row?.description === description && row.group === group
  })
}

function hasSystemRoles(db: Reader): boolean {
  const rows = db.all<{ key: string; name: string; description: string; storedKeys: string | null }>(sql`
    SELECT "key", "name", "description", ${permissionKeysOfRole} AS "storedKeys"
    FROM "Role" WHERE "isSystem" AND "isActive"`)
  const stored = new Map(rows.map(row => [row.key, row]))
  return SYSTEM_ROLE_DEFINITIONS.every(({ key, name, description, permissionKeys }) => {
    const row = stored.get(key)
    const linked = new Set<string>(row?.storedKeys?.split(','))
    return (
      row?.name === name &&
      row.description === description &&
      linked.symmetricDifference(new Set(permissionKeys)).size === 0
    )
  })
}
