import type { SQLiteColumn, SQLiteTable } from 'drizzle-orm/sqlite-core'
import type { Db, Tx } from '#main/runtime/index.ts'
import { SettingsSeedService } from './settings-seed-service.ts'
import { SettingsService } from './settings-service.ts'

/** A counter of documents with the prefix of their numbers: one row, "default". */
export type SequenceTable = SQLiteTable & {
  readonly id: SQLiteColumn
  readonly prefix: SQLiteColumn
  readonly nextNumber: SQLiteColumn
}

/** What belongs to subsystems that read the settings themselves, and so can't be imported here. */
export interface SettingsOptions {
  /** Gives the rate to every product; says how many had another. */
  readonly applyVatToAllProducts: (tx: Tx, rateBps: number) => number
  readonly invoiceSequences: SequenceTable
  readonly purchaseInvoiceSequences: SequenceTable
  /** Holds what only this installation knows. */
  readonly userDataFolder?: string
}

export type Phase15Services = ReturnType<typeof createPhase15Services>

export const createPhase15Services = (db: Db, _: SettingsOptions) => ({
  settings: new SettingsService(db),
  seed: new SettingsSeedService(db),
})
