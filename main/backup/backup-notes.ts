import { stat } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { setImmediate } from 'node:timers/promises'
import { type BackupRecord, backupRecordSchema } from '#contract/backup.ts'
import { attempt, replaceFile } from '#main/runtime/index.ts'
import { madeAt, namesIn } from './backup-folder.ts'
import { readJsonFile } from './json-file.ts'

export const SCHEMA_VERSION = 'phase16'

/** What index.json and the notes hold: where a file lies is never taken from what is stored. */
export const storedRecordSchema = backupRecordSchema.omit({ folder: true })

const noteName = (backupFile: string): string => `${basename(backupFile)}.json`

/** Notes beside a backup what it is. The list may be lost, and forgets automatic backups after a while. */
export const noteBackup = (folder: string, record: BackupRecord): void =>
  replaceFile(join(folder, noteName(record.fileName)), JSON.stringify(record, null, 2))

/** Notes what hasn't been noted yet, as in a list that an earlier version wrote. */
export async function noteAll(folder: string, records: readonly BackupRecord[]): Promise<void> {
  const names = new Set(await namesIn(folder))
  for (const record of records) {
    if (names.has(noteName(record.fileName))) continue
    noteBackup(folder, record)
    await setImmediate()
  }
}

/** Undefined where nothing was noted, as for a safety copy, or nobody can read it. */
export const readNote = (folder: string, backupFile: string): BackupRecord | undefined =>
  attempt('backup', () => readJsonFile(join(folder, noteName(backupFile)), storedRecordSchema))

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
    records.push(
      readNote(notesFolder, fileName) ?? {
        id: fileName.slice(0, -'.db'.length),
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
