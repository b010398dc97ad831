import { isoNow, type Reader, SettingsRepository, type Tx } from '#main/runtime/index.ts'

const KEY = 'shop.restored'

/** The shop lacks what happened between its backup and now. */
export const noteRestored = (tx: Tx): void => new SettingsRepository(tx).set(tx, KEY, isoNow())

export const restoredAt = (db: Reader): string | undefined => new SettingsRepository(db).get(KEY)
