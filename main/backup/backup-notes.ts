import { stat } from 'node:fs/promises'
import { join } from 'node:path'
import { type BackupRecord, backupRecordSchema } from '#contract/backup.ts'
import { attempt, replaceFile } from '#main/runtime/index.ts'
import { idOf, madeAt, namesIn } from './backup-folder.ts'
import { readJsonFile } from './json-file.ts'

export const SCHEMA_VERSION = 'phase16'

/** What index.json and the notes hold: where a file lies is never taken from what is stored. */
export const storedRecordSchema = backupRecordSchema.omit({ folder: true })

const noteFile = (folder: string, backupId: string): string => join(folder, `${backupId}.json`)

/** Notes beside a backup what it is. The list may be lost, and forgets automatic backups after a while. */
export const noteBackup = (folder: string, record: BackupRecord): void =>
  replaceFile(noteFile(folder, record.id), JSON.stringify(record, null, 2))

/** Undefined for a safety copy, a backup of an earlier version, and a note that nobody can read. */
export const readNote = (folder: string, backupId: string): BackupRecord | undefined =>
  attempt('backup', () => readJsonFile(noteFile(folder, backupId), storedRecordSchema))

/**
 * The backups in a folder, by their files and what was noted of them. One without a note counts as manual, because an
 * automatic one could drop off the list.
 */
export async function recordsOfFiles(folder: string, notesFolder = folder): Promise<BackupRecord[]> {
  const records: BackupRecord[] = []
  for (const fileName of await namesIn(folder)) {
    const createdAt = madeAt(fileName)
    if (!createdAt) continue
    const file = await stat(join(folder, fileName)).catch(() => undefined)
    if (!file) continue // removed meanwhile
    const id = idOf(fileName)
    records.push(
      readNote(notesFolder, id) ?? {
        id,
        fileName,
        kind: 'manual',
        sizeBytes: file.size,
        checksumSha256: null,
        createdAt,
        createdByUserId: null,
        createdByName: null,
        schemaVersion: SCHEMA_VERSION,
      },
    )
  }
  return records
}
