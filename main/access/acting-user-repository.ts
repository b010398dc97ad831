import { and, eq, exists, ne, or } from 'drizzle-orm'
import { ONLINE_PLATFORM_USERNAME } from '#common/online-platform-user.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { type Db, prepared, type Slot } from '#main/runtime/index.ts'
import { knownPermissionKeys, permissionKeysOfRole } from './permission-keys.ts'
import { permissions, rolePermissions, roles, userRoles, users } from './tables.ts'

/** Whatever says who may do what. */
const ACCESS_TABLES = [users, userRoles, roles, rolePermissions, permissions]

// one row for each role, not for each permission
const selectActiveRoles = prepared((db, userId: Slot<string>) =>
  db
    .select({
      username: users.username,
      displayName: users.displayName,
      key: roles.key,
      name: roles.name,
      storedKeys: permissionKeysOfRole,
    })
    .from(users)
    .leftJoin(userRoles, eq(userRoles.userId, users.id))
    .leftJoin(roles, and(eq(roles.id, userRoles.roleId), eq(roles.isActive, true)))
    .where(and(eq(users.id, userId), eq(users.isActive, true)))
    .orderBy(userRoles.seq),
)

const selectOperators = prepared(db => {
  const hasRole = exists(db.select().from(userRoles).where(eq(userRoles.userId, users.id)))
  return db
    .select({ userId: users.id, passwordHash: users.passwordHash })
    .from(users)
    .where(and(eq(users.isActive, true), or(ne(users.username, ONLINE_PLATFORM_USERNAME), hasRole)))
    .limit(2)
})

export type Operator = ReturnType<typeof selectOperators.all>[number]

/** Cached reads of the acting user: every request needs them, and writes are rare in between. */
export class ActingUserRepository {
  readonly #db: Db

  constructor(db: Db) {
    this.#db = db
  }

  /** The user with what the active roles grant; none when the account is disabled. */
  findActive(id: string): AuthenticatedUser | undefined {
    return this.#db.remember(`acting user ${id}`, ACCESS_TABLES, () => this.#readActive(id))
  }

  /** At most two active users: enough to tell none, one and several apart. */
  listOperators(): readonly Operator[] {
    return this.#db.remember('operators', ACCESS_TABLES, () => selectOperators.all(this.#db))
  }

  #readActive(id: string): AuthenticatedUser | undefined {
    const rows = selectActiveRoles.all(this.#db, id)
    const [account] = rows
    if (!account) return undefined
    const user: AuthenticatedUser = {
      id,
      username: account.username,
      displayName: account.displayName,
      roles: rows.flatMap(({ key, name }) => (key !== null && name !== null ? { key, name } : [])),
      permissions: knownPermissionKeys(rows.map(row => row.storedKeys).join()),
    }
    // frozen, because requests share this cached object until the next write
    for (const part of [user, user.roles, user.permissions]) Object.freeze(part)
    return user
  }
}
