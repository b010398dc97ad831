import { existsSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { type BackupListResult, backupListResultSchema } from '#contract/backup.ts'

const INDEX_FILE = 'index.json'

export const resolveBackupsDirectory = (databaseFile: string): string =>
  join(dirname(databaseFile), 'backups')

/** Lists the backups of the folder; empty before the first. Throws if the index is corrupt. */
export function readBackupIndex(backupsFolder: string): BackupListResult {
  const file = join(backupsFolder, INDEX_FILE)
  if (!existsSync(file)) return { items: [] }
  return backupListResultSchema.parse(JSON.parse(readFileSync(file, 'utf8')))
}
