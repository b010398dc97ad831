import { type SQL, sql } from 'drizzle-orm'
import { asPermissionKey, type PermissionKey } from '#contract/permissions.ts'

/** The permission keys of the query's role, joined into one string: a row per key is several times slower. */
export const permissionKeysOfRole: SQL<string | null> = sql`(
  SELECT group_concat("Permission"."key") FROM "RolePermission"
  JOIN "Permission" ON "Permission"."id" = "RolePermission"."permissionId"
  WHERE "RolePermission"."roleId" = "Role"."id"
)`

/** Splits such a string into the keys that the permission catalog knows, deduplicated and sorted. */
export function knownPermissionKeys(stored: string): PermissionKey[] {
  const known = stored.split(',').map(asPermissionKey)
  return [...new Set(known)].filter(key => key !== undefined).sort()
}
