/*
 * Reads and writes user rows together with the roles that each user holds. Lookups and lists share
 * one private query, which takes a page of users first and fetches their roles second, so that the
 * limit counts users and not role links. Writes go through the caller's transaction, but the user
 * is then read back through the reader from the constructor. That reader must therefore see what
 * the open transaction has written.
 */
import { and, count, desc, eq, inArray, or, type SQL } from 'drizzle-orm'
import type { UserListQuery } from '#contract/access.ts'
import {
  contains,
  countRows,
  type Exact,
  mustExist,
  nameContains,
  type Reader,
  rowsOfPage,
  type Tx,
  updateRow,
} from '#main/runtime/index.ts'
import { ADMINISTRATOR } from './administrator.ts'
import { roles, userRoles, users } from './tables.ts'
import { normalizeUsername } from './username.ts'

export type User = typeof users.$inferSelect
type NewUser = typeof users.$inferInsert
export interface UserWithRoles extends User {
  /** In the order of their assignment, the inactive ones included. */
  readonly roles: readonly Pick<typeof roles.$inferSelect, 'id' | 'key' | 'name' | 'isSystem'>[]
}

export class UserRepository {
  readonly #db: Reader

  constructor(db: Reader) {
    this.#db = db
  }

  findById(id: string): UserWithRoles | undefined {
    return this.#find(eq(users.id, id))[0]
  }

  /** Expects a normalised name (`normalizeUsername`). */
  findByUsername(username: string): UserWithRoles | undefined {
    return this.#find(eq(users.username, username))[0]
  }

  /** From the index that a sign-in looks them up in. */
  listUsernames(): string[] {
    const usernames = this.#db.select({ username: users.username }).from(users).orderBy(users.username)
    return usernames.all().map(user => user.username)
  }

  list(query: UserListQuery): UserWithRoles[] {
    return this.#find(matching(query), rowsOfPage(query))
  }

  /**
   * Takes the same condition as `list` but no page, so the total covers what all pages hold
   * together.
   */
  count(query: UserListQuery): number {
    return countRows(this.#db, users, matching(query))
  }

  /**
   * Counts links, and only those whose role and user are both active: with two administrators of
   * whom one is disabled, the result is 1.
   */
  countActiveAdministrators(): number {
    const administrators = this.#db
      .select({ total: count() })
      .from(userRoles)
      .innerJoin(roles, eq(roles.id, userRoles.roleId))
      .innerJoin(users, eq(users.id, userRoles.userId))
      .where(and(eq(roles.key, ADMINISTRATOR), eq(roles.isActive, true), eq(users.isActive, true)))
    return administrators.get()?.total ?? 0
  }

  create<const Given extends NewUser>(tx: Tx, user: Exact<Given, NewUser>): User {
    const row: NewUser = user
    return tx.insert(users).values(row).returning().get()
  }

  update<const Given extends Partial<User>>(tx: Tx, id: string, changes: Exact<Given, User>): UserWithRoles {
    updateRow(tx, users, id, changes)
    return mustExist(this.findById(id))
  }

  /**
   * Replaces the whole set. The links are inserted anew in the order of `roleIds`, which becomes
   * the order of reading, and roles that the user keeps get the new assigner too.
   */
  replaceRoles(tx: Tx, userId: string, roleIds: readonly string[], assignedByUserId: string | null) {
    tx.delete(userRoles).where(eq(userRoles.userId, userId)).run()
    const links = roleIds.map(roleId => ({ userId, roleId, assignedByUserId }))
    // Drizzle throws on an insert without rows; an empty list just leaves the user without roles.
    if (links.length > 0) tx.insert(userRoles).values(links).run()
    return mustExist(this.findById(userId))
  }

  /**
   * The default page suits a lookup by id or name, which needs one row. Active users come first,
   * and `seq` settles equal display names so that pages don't overlap.
   */
  #find(where: SQL | undefined, page = { limit: 1, offset: 0 }): UserWithRoles[] {
    const found = this.#db
      .select()
      .from(users)
      .where(where)
      .orderBy(desc(users.isActive), users.displayName, users.seq)
      .limit(page.limit)
      .offset(page.offset)
      .all()
    const ids = found.map(user => user.id)
    const { id, key, name, isSystem } = roles
    const held = this.#db
      .select({ userId: userRoles.userId, role: { id, key, name, isSystem } })
      .from(userRoles)
      .innerJoin(roles, eq(roles.id, userRoles.roleId))
      .where(inArray(userRoles.userId, ids))
      .orderBy(userRoles.seq)
      .all()
    const byUser = Map.groupBy(held, link => link.userId)
    // Mapping over `found` keeps the order of the page; a user without links gets an empty list.
    return found.map(user => ({ ...user, roles: (byUser.get(user.id) ?? []).map(link => link.role) }))
  }
}

/**
 * `and` drops undefined parts, so status `all` without a search gives no condition at all. User
 * names are stored normalised, hence " Admin " is looked for as "admin" there.
 */
const matching = ({ search, status }: UserListQuery): SQL | undefined =>
  and(
    status === 'all' ? undefined : eq(users.isActive, status === 'active'),
    search
      ? or(contains(users.username, normalizeUsername(search)), nameContains(users.displayName, search))
      : undefined,
  )
