import { and, eq, sql } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import type { Reader } from '#main/runtime/index.ts'
import { knownPermissionKeys, permissionKeysOfRole } from './permission-keys.ts'
import { ONLINE_PLATFORM_USERNAME } from './system-user.ts'
import { roles, userRoles, users } from './tables.ts'

/** Who may act. This is read at every request, so its queries are prepared and its rows few. */
export class ActingUserRepository {
  readonly #rolesOfUser
  readonly #operators
  /** What a text of stored keys means never changes, and to work it out costs as much as to read it. */
  readonly #permissions = new Map<string, PermissionKey[]>()

  constructor(db: Reader) {
    const { id, username, displayName, isActive } = users
    this.#rolesOfUser = db
      .select({
        id,
        username,
        displayName,
        role: { key: roles.key, name: roles.name },
        storedKeys: permissionKeysOfRole,
      })
      .from(users)
      .leftJoin(userRoles, eq(userRoles.userId, id))
      .leftJoin(roles, and(eq(roles.id, userRoles.roleId), eq(roles.isActive, true)))
      .where(and(eq(id, sql.placeholder('id')), eq(isActive, true)))
      .orderBy(userRoles.seq)
      .prepare()
    this.#operators = db
      .select({ id })
      .from(users)
      .where(
        sql`${isActive} AND NOT (${username} = ${ONLINE_PLATFORM_USERNAME}
          AND NOT EXISTS (SELECT 1 FROM "UserRole" WHERE "UserRole"."userId" = "User"."id"))`,
      )
      .limit(2)
      .prepare()
  }

  /** The user with what the active roles grant; none when the account is disabled. */
  findActive(id: string): AuthenticatedUser | undefined {
    const rows = this.#rolesOfUser.all({ id })
    const [user] = rows
    return (
      user && {
        id,
        username: user.username,
        displayName: user.displayName,
        roles: rows.flatMap(({ role }) => role ?? []),
        permissions: this.#permissionsOf(rows.map(row => row.storedKeys).join()),
      }
    )
  }

  /** The people who could stand at this till; two stand for any number above one. */
  listOperatorIds(): string[] {
    return this.#operators.all().map(user => user.id)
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
