/*
 * Keeps a database handle in a private field and offers no methods.
 */
import type { Db } from '#main/runtime/index.ts'

export class SettingsService {
  readonly #db: Db

  constructor(db: Db) {
    this.#db = db
  }
}
