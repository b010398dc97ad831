import { randomBytes } from 'node:crypto'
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

/** Its own folder is given; a copy that lies elsewhere says where. */
export const fileIn = (ownFolder: string, { fileName, folder }: Pick<BackupRecord, 'fileName' | 'folder'>) =>
  join(folder ?? ownFolder, basename(fileName))

export const idOf = (fileName: string): string => fileName.slice(0, -'.db'.length)

const FILE_NAME = /^backup-(\d{4})(\d\d)(\d\d)-(\d\d)(\d\d)(\d\d)-[\da-f]{4}\.db$/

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
