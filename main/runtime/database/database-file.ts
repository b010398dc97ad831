import { accessSync, constants, mkdirSync } from 'node:fs'
import { dirname, isAbsolute, join } from 'node:path'

export const DATABASE_FILE_NAME = 'brisk-counter.db'

export interface DatabaseFileOptions {
  installed: boolean
  userDataPath: string
  /** The application's folder; a relative override starts there. */
  projectRoot: string
  databaseFileOverride?: string | undefined
}

export function resolveDatabaseFilePath(options: Omit<DatabaseFileOptions, 'installed'>): string {
  const { databaseFileOverride: override, projectRoot, userDataPath } = options
  if (!override) return join(userDataPath, DATABASE_FILE_NAME)
  return isAbsolute(override) ? override : join(projectRoot, override)
}

/** What the screens show in place of the path; an override doesn't change it. */
export const getDatabasePathLabel = (installed: boolean): string =>
  `${installed ? 'userData' : '.data'}/${DATABASE_FILE_NAME}`

export function assertDatabaseDirectoryWritable(filePath: string): void {
  const folder = dirname(filePath)
  mkdirSync(folder, { recursive: true })
  accessSync(folder, constants.W_OK)
}
