import { sql } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { Db } from '#main/runtime/index.ts'
import { knownPermissionKeys, permissionKeysOfRole } from './permission-keys.ts'
import { ONLINE_PLATFORM_USERNAME } from './system-user.ts'

interface ActiveRole {
  readonly username: string
  readonly displayName: string
  readonly key: string | null
  readonly name: string | null
  readonly storedKeys: string | null
}

/** Who may act. Every request asks, and mostly nothing has been written since the last one. */
export class ActingUserRepository {
  readonly #db: Db

  constructor(db: Db) {
    this.#db = db
  }

  /** The user with what the active roles grant; none when the account is disabled. */
  findActive(id: string): AuthenticatedUser | undefined {
    return this.#db.remember(`acting user ${id}`, () => this.#readActive(id))
  }

  /** The people who could stand at this till; two stand for any number above one. */
  listOperatorIds(): readonly string[] {
    return this.#db.remember('operators', () => this.#readOperatorIds())
  }

  // a row a role instead of one a permission
  #readActive(id: string): AuthenticatedUser | undefined {
    const rows = this.#db.all<ActiveRole>(sql`
      SELECT "User"."username", "User"."displayName", "Role"."key", "Role"."name",
        ${permissionKeysOfRole} AS "storedKeys"
      FROM "User"
      LEFT JOIN "UserRole" ON "UserRole"."userId" = "User"."id"
      LEFT JOIN "Role" ON "Role"."id" = "UserRole"."roleId" AND "Role"."isActive"
      WHERE "User"."id" = ${id} AND "User"."isActive"
      ORDER BY "UserRole"."seq"`)
    const [account] = rows
    if (!account) return undefined
    const user: AuthenticatedUser = {
      id,
      username: account.username,
      displayName: account.displayName,
      roles: rows.flatMap(({ key, name }) => (key !== null && name !== null ? { key, name } : [])),
      permissions: knownPermissionKeys(rows.map(row => row.storedKeys).join()),
    }
    // every request gets this one until something is written
    for (const part of [user, user.roles, user.permissions]) Object.freeze(part)
    return user
  }

  #readOperatorIds(): string[] {
    const operators = this.#db.all<{ id: string }>(sql`
      SELECT "id" FROM "User" WHERE "isActive" AND NOT (
        "username" = ${ONLINE_PLATFORM_USERNAME}
        AND NOT EXISTS (SELECT 1 FROM "UserRole" WHERE "userId" = "User"."id")
      ) LIMIT 2`)
    return operators.map(user => user.id)
  }
}
