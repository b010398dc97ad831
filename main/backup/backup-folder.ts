import { randomBytes } from 'node:crypto'
import { dirname, join } from 'node:path'
import { fileStamp } from '#main/runtime/index.ts'

export const resolveBackupsDirectory = (databaseFile: string): string =>
  join(dirname(databaseFile), 'backups')

/** Two backups of one second differ in their last four digits. */
export const createBackupId = (isoTime: string): string =>
  `backup-${fileStamp(isoTime)}-${randomBytes(2).toString('hex')}`

export const fileNameOf = (backupId: string): string => `${backupId}.db`

const FILE_NAME = /^backup-(\d{4})(\d\d)(\d\d)-(\d\d)(\d\d)(\d\d)-[\da-f]{4}\.db$/

/** When the backup was made, by its file's name; undefined if it is no backup's. */
export const madeAt = (fileName: string): string | undefined =>
  FILE_NAME.test(fileName) ? fileName.replace(FILE_NAME, '$1-$2-$3T$4:$5:$6.000Z') : undefined
