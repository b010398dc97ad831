import { sql } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import type { Reader } from '#main/runtime/index.ts'
import { knownPermissionKeys, permissionKeysOfRole } from './permission-keys.ts'
import { ONLINE_PLATFORM_USERNAME } from './system-user.ts'

interface ActiveRole {
  readonly username: string
  readonly displayName: string
  readonly key: string | null
  readonly name: string | null
  readonly storedKeys: string | null
}

/** Who may act. This is read at every request: plain SQL, and a row a role instead of one a permission. */
export class ActingUserRepository {
  readonly #db: Reader
  /** To work out what a text of stored keys says costs as much as to read it, and it never changes. */
  readonly #permissions = new Map<string, PermissionKey[]>()

  constructor(db: Reader) {
    this.#db = db
  }

  /** The user with what the active roles grant; none when the account is disabled. */
  findActive(id: string): AuthenticatedUser | undefined {
    const rows = this.#db.all<ActiveRole>(sql`
      SELECT "User"."username", "User"."displayName", "Role"."key", "Role"."name",
        ${permissionKeysOfRole} AS "storedKeys"
      FROM "User"
      LEFT JOIN "UserRole" ON "UserRole"."userId" = "User"."id"
      LEFT JOIN "Role" ON "Role"."id" = "UserRole"."roleId" AND "Role"."isActive"
      WHERE "User"."id" = ${id} AND "User"."isActive"
      ORDER BY "UserRole"."seq"`)
    const [user] = rows
    return (
      user && {
        id,
        username: user.username,
        displayName: user.displayName,
        roles: rows.flatMap(({ key, name }) => (key !== null && name !== null ? { key, name } : [])),
        permissions: this.#permissionsOf(rows.map(row => row.storedKeys).join()),
      }
    )
  }

  /** The people who could stand at this till; two stand for any number above one. */
  listOperatorIds(): string[] {
    const operators = this.#db.all<{ id: string }>(sql`
      SELECT "id" FROM "User" WHERE "isActive" AND NOT (
        "username" = ${ONLINE_PLATFORM_USERNAME}
        AND NOT EXISTS (SELECT 1 FROM "UserRole" WHERE "userId" = "User"."id")
      ) LIMIT 2`)
    return operators.map(user => user.id)
  }

  #permissionsOf(storedKeys: string): PermissionKey[] {
    const known = this.#permissions.get(storedKeys)
    if (known) return known
    const keys = knownPermissionKeys(storedKeys)
    Object.freeze(keys) // shared by everybody with these roles
    this.#permissions.set(storedKeys, keys)
    return keys
  }
}
