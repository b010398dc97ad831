import { eq } from 'drizzle-orm'
import type { Reader, Tx } from './database.ts'
import { appSettings } from './tables.ts'

export class SettingsRepository {
  readonly #db: Reader

  constructor(db: Reader) {
    this.#db = db
  }

  get(key: string): string | undefined {
    return this.#db
      .select({ value: appSettings.value })
      .from(appSettings)
      .where(eq(appSettings.key, key))
      .get()?.value
  }

  set(tx: Tx, key: string, value: string): void {
    tx.insert(appSettings)
      .values({ key, value })
      .onConflictDoUpdate({ target: appSettings.key, set: { value } })
      .run()
  }
}
