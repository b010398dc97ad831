/*
 * Keeps its database in a private field, which subclasses can't reach either.
 */
import type { Db } from '#main/runtime/index.ts'

export class InventoryService {
  readonly #db: Db

  constructor(db: Db) {
    this.#db = db
  }
}
