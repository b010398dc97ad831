/*
 * Reads roles together with their permission keys, and writes roles and their permission links.
 * Each read goes through `#find`, so all of them share the same columns and order. Writes run in
 * the caller's transaction, but most read their result back through the reader from the
 * constructor, which must therefore see rows that `tx` hasn't committed yet.
 */
import { and, desc, eq, inArray, notInArray, type SQL, sql } from 'drizzle-orm'
import { type Exact, mustExist, type Reader, type Tx, updateRow } from '#main/runtime/index.ts'
import { permissionKeysOfRole } from './permission-keys.ts'
import { rolePermissions, roles } from './tables.ts'

type Role = typeof roles.$inferSelect
type NewRole = typeof roles.$inferInsert
export interface RoleWithPermissions extends Role {
  /** As selected by `permissionKeysOfRole`. */
  readonly storedKeys: string | null
}

export class RoleRepository {
  readonly #db: Reader

  constructor(db: Reader) {
    this.#db = db
  }

  list(): RoleWithPermissions[] {
    return this.#find(undefined)
  }

  findById(id: string): RoleWithPermissions | undefined {
    return this.#find(eq(roles.id, id))[0]
  }

  findByKey(key: string): RoleWithPermissions | undefined {
    return this.#find(eq(roles.key, key))[0]
  }

  /** The roles that exist among the ids, each once. */
  findByIds(ids: readonly string[]): RoleWithPermissions[] {
    return this.#find(inArray(roles.id, [...ids]))
  }

  create<const Given extends NewRole>(tx: Tx, role: Exact<Given, NewRole>): RoleWithPermissions {
    const row: NewRole = role
    const { id } = tx.insert(roles).values(row).returning({ id: roles.id }).get()
    // The insert can't return `storedKeys`, which comes from the links, so the role is read again.
    return mustExist(this.findById(id))
  }

  /** Inserts the role, or updates the one with the same key. */
  upsert(tx: Tx, role: typeof roles.$inferInsert): Role {
    // On a conflict the key already matches, so only the other given values are written.
    const { key, ...values } = role
    return tx
      .insert(roles)
      .values(role)
      .onConflictDoUpdate({ target: roles.key, set: values })
      .returning()
      .get()
  }

  update<const Given extends Partial<Role>>(
    tx: Tx,
    id: string,
    changes: Exact<Given, Role>,
  ): RoleWithPermissions {
    updateRow(tx, roles, id, changes)
    return mustExist(this.findById(id))
  }

  /** Permissions that the role already has keep their `assignedByUserId` when null is passed. */
  replacePermissions(
    tx: Tx,
    roleId: string,
    permissionIds: readonly string[],
    assignedByUserId: string | null,
  ): RoleWithPermissions {
    // Only links that are no longer wanted go. With a and b stored and b and c passed, a is
    // deleted here, b meets the conflict clause below, and c is inserted.
    tx.delete(rolePermissions)
      .where(
        and(eq(rolePermissions.roleId, roleId), notInArray(rolePermissions.permissionId, [...permissionIds])),
      )
      .run()
    const links = permissionIds.map(permissionId => ({ roleId, permissionId, assignedByUserId }))
    // Drizzle throws on an insert without rows.
    if (links.length > 0)
      tx.insert(rolePermissions)
        .values(links)
        .onConflictDoUpdate({
          target: [rolePermissions.roleId, rolePermissions.permissionId],
          set: { assignedByUserId: sql`coalesce(excluded."assignedByUserId", "assignedByUserId")` },
        })
        .run()
    return mustExist(this.findById(roleId))
  }

  /**
   * System roles come first, then the others, by name within each group; `seq` settles equal
   * names, so the order is stable.
   */
  #find(where: SQL | undefined): RoleWithPermissions[] {
    const { seq, id, key, name, description, isSystem, isActive } = roles
    return this.#db
      .select({ seq, id, key, name, description, isSystem, isActive, storedKeys: permissionKeysOfRole })
      .from(roles)
      .where(where)
      .orderBy(desc(isSystem), name, seq)
      .all()
  }
}
