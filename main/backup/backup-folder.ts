import { randomBytes } from 'node:crypto'
import { globSync } from 'node:fs'
import { readdir } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import type { BackupRecord } from '#contract/backup.ts'
import { fileStamp } from '#main/runtime/index.ts'

export const resolveBackupsDirectory = (databaseFile: string): string =>
  join(dirname(databaseFile), 'backups')

/** Two backups of one second differ in their last four digits. */
export const createBackupId = (isoTime: string): string =>
  `backup-${fileStamp(isoTime)}-${randomBytes(2).toString('hex')}`

export const fileNameOf = (backupId: string): string => `${backupId}.db`

/** Where a backup lies: in the application's own folder, unless its record names another. */
export const fileIn = (ownFolder: string, { fileName, folder }: Pick<BackupRecord, 'fileName' | 'folder'>) =>
  join(folder ?? ownFolder, basename(fileName))

const FILE_NAME = /^backup-(\d{4})(\d\d)(\d\d)-(\d\d)(\d\d)(\d\d)-[\da-f]{4}\.db$/

/** The backups in the application's own folder, the newest last. */
export function backupFilesOf(databaseFile: string): string[] {
  const folder = resolveBackupsDirectory(databaseFile)
  return globSync('backup-*.db', { cwd: folder })
    .sort()
    .map(name => join(folder, name))
}

/** When the backup was made, by its file's name; undefined if it is no backup's. */
export const madeAt = (fileName: string): string | undefined =>
  FILE_NAME.test(fileName) ? fileName.replace(FILE_NAME, '$1-$2-$3T$4:$5:$6.000Z') : undefined

/** The names in a folder; none where there is no such folder. */
export async function namesIn(folder: string): Promise<readonly string[]> {
  try {
    return await readdir(folder)
  } catch (failure) {
    if (failure instanceof Error && 'code' in failure && failure.code === 'ENOENT') return []
    throw failure
  }
}
