/*
 * Reads and writes the stored permission catalog. Reads use the reader given at construction,
 * while the write joins the caller's transaction.
 */
import { inArray } from 'drizzle-orm'
import type { PermissionDefinition } from '#contract/access.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import type { Reader, Tx } from '#main/runtime/index.ts'
import { permissions } from './tables.ts'

type Permission = typeof permissions.$inferSelect

export class PermissionRepository {
  readonly #db: Reader

  constructor(db: Reader) {
    this.#db = db
  }

  list(): Permission[] {
    return this.#db.select().from(permissions).orderBy(permissions.group, permissions.key).all()
  }

  /** Duplicate and unknown keys are ignored. */
  findByKeys(keys: readonly PermissionKey[]): Permission[] {
    // An empty list of keys finds nothing, and the order of the rows is left open.
    return this.#db
      .select()
      .from(permissions)
      .where(inArray(permissions.key, [...keys]))
      .all()
  }

  /**
   * The key identifies a permission: a known one keeps its row and gets the new description and
   * group.
   */
  upsert(tx: Tx, { key, description, group }: PermissionDefinition): void {
    tx.insert(permissions)
      .values({ key, description, group })
      .onConflictDoUpdate({ target: permissions.key, set: { description, group } })
      .run()
  }
}
