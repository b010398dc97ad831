import { join } from 'node:path'
import { z } from 'zod'
import { type BackupSettingsSummary, backupSettingsSummarySchema } from '#contract/backup.ts'
import { replaceFile } from '#main/runtime/index.ts'
import { readJsonFile, setAside } from './json-file.ts'

const DEFAULTS: BackupSettingsSummary = {
  autoBackupEnabled: true,
  autoBackupIntervalHours: 24,
  autoBackupRetainCount: 7,
  lastAutomaticBackupAt: null,
}

/** Keys that another version of the application has stored stay as they are. */
const storedSchema = z.looseObject(backupSettingsSummarySchema.partial().shape)
type Stored = BackupSettingsSummary & Readonly<Record<string, unknown>>

/** They lie beside the backups and not in the database, so a restore doesn't change them. */
export class BackupSettings {
  readonly #file: string

  constructor(folder: string) {
    this.#file = join(folder, 'settings.json')
  }

  read(): Stored {
    try {
      return { ...DEFAULTS, ...readJsonFile(this.#file, storedSchema) }
    } catch (failure) {
      setAside(this.#file, failure)
      return DEFAULTS
    }
  }

  update(change: Partial<BackupSettingsSummary>): Stored {
    const settings = { ...this.read(), ...change }
    replaceFile(this.#file, JSON.stringify(settings, null, 2))
    return settings
  }
}
