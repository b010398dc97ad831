/*
 * Gives a new shop its branch and system settings in one transaction. It can run at each start,
 * since a conflict on the id skips the insert.
 */
import type { Db } from '#main/runtime/index.ts'
import { branchProfiles, ONLY_ROW, systemSettings } from './tables.ts'

export class SettingsSeedService {
  readonly #db: Db

  constructor(db: Db) {
    this.#db = db
  }

  /** Creates the default settings rows; existing ones are left alone. */
  seedDefaults(): void {
    this.#db.transaction(tx => {
      tx.insert(branchProfiles)
        .values({ id: ONLY_ROW, name: 'Main Branch', code: 'MAIN' })
        .onConflictDoNothing()
        .run()
      // Only the id is given, so the table's own defaults fill the other columns.
      tx.insert(systemSettings).values({ id: ONLY_ROW }).onConflictDoNothing().run()
    })
  }
}
