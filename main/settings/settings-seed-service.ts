import type { Db } from '#main/runtime/index.ts'
import { branchProfiles, ONLY_ROW, systemSettings } from './tables.ts'

export class SettingsSeedService {
  readonly #db: Db

  constructor(db: Db) {
    this.#db = db
  }

  /** Gives a new shop its records; those that are there stay as they are. */
  seedDefaults(): void {
    this.#db.transaction(tx => {
      tx.insert(branchProfiles)
        .values({ id: ONLY_ROW, name: 'Main Branch', code: 'MAIN' })
        .onConflictDoNothing()
        .run()
      tx.insert(systemSettings).values({ id: ONLY_ROW }).onConflictDoNothing().run()
    })
  }
}
