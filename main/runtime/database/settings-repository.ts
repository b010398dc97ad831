/*
 * Reads and writes single settings by key, through statements that are prepared at module level
 * and shared by all instances.
 */
import { eq } from 'drizzle-orm'
import { prepared, type Slot } from './prepared.ts'
import type { Reader } from './reader.ts'
import { insertRow } from './rows.ts'
import { appSettings } from './tables.ts'
import type { Tx } from './transaction.ts'

const selectValue = prepared((db, key: Slot<string>) =>
  db.select({ value: appSettings.value }).from(appSettings).where(eq(appSettings.key, key)),
)
const updateValue = prepared((tx: Tx, key: Slot<string>, value: Slot<string>) =>
  tx.update(appSettings).set({ value }).where(eq(appSettings.key, key)),
)

export class SettingsRepository {
  readonly #db: Reader

  constructor(db: Reader) {
    this.#db = db
  }

  /**
   * Undefined means that no row has this key; an empty text is a stored value.
   */
  get(key: string): string | undefined {
    return selectValue.get(this.#db, key)?.value
  }

  set(tx: Tx, key: string, value: string): void {
    // The first `set` of a key changes 0 rows and so inserts one; the next changes 1 and stops
    // there.
    if (updateValue.run(tx, key, value).changes === 0) insertRow(tx, appSettings, { key, value })
  }
}
