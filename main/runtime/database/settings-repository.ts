import { eq } from 'drizzle-orm'
import { prepared, type Slot } from './prepared.ts'
import type { Reader } from './reader.ts'
import { appSettings } from './tables.ts'
import type { Tx } from './transaction.ts'

const selectValue = prepared((db, key: Slot<string>) =>
  db.select({ value: appSettings.value }).from(appSettings).where(eq(appSettings.key, key)),
)
const upsertValue = prepared((tx: Tx, key: Slot<string>, value: Slot<string>) =>
  tx
    .insert(appSettings)
    .values({ key, value })
    .onConflictDoUpdate({ target: appSettings.key, set: { value } }),
)

export class SettingsRepository {
  readonly #db: Reader

  constructor(db: Reader) {
    this.#db = db
  }

  get(key: string): string | undefined {
    return selectValue.get(this.#db, key)?.value
  }

  set(tx: Tx, key: string, value: string): void {
    upsertValue.run(tx, key, value)
  }
}
