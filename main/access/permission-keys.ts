import { type SQL, sql } from 'drizzle-orm'
import { asPermissionKey, type PermissionKey } from '#contract/permissions.ts'

/** The stored keys of the query's role in one text: a row a key would cost several times as much. */
export const permissionKeysOfRole: SQL<string | null> = sql`(
  SELECT group_concat("Permission"."key") FROM "RolePermission"
  JOIN "Permission" ON "Permission"."id" = "RolePermission"."permissionId"
  WHERE "RolePermission"."roleId" = "Role"."id"
)`

/** The keys in such a text that the catalog knows, each once, by character code. */
export function knownPermissionKeys(stored: string): PermissionKey[] {
  const known = stored.split(',').map(asPermissionKey)
  return [...new Set(known)].filter(key => key !== undefined).sort()
}
