import { join } from 'node:path'
import { recordDiagnostic, recordError } from '#main/runtime/index.ts'
import { readBackedUpShop } from '../backed-up-shop.ts'
import { fileIn, resolveBackupsDirectory } from '../backup-folder.ts'
import { newestFirst } from '../backup-index.ts'
import { recordsOfFiles } from '../backup-notes.ts'
import { type FoundBackup, findBackups } from '../find-backups.ts'
import { validateWhole } from '../validate-backup.ts'
import { ownFirst } from './own-first.ts'

/**
 * The newest backup of the shop that is whole, else the newest of another one. Each is read from its first byte to its last:
 * what has damaged the shop's file may have damaged its backups too.
 */
export async function findSoundBackup(
  databaseFile: string,
  findMirror?: () => Promise<string>,
): Promise<FoundBackup | undefined> {
  const mirror = await findMirror?.().catch(() => undefined)
  const listed = await findBackups(databaseFile, findMirror)
  const all = [...listed, ...(await findUnlisted(databaseFile, listed))]
  for (const { record, file } of ownFirst(databaseFile, all)) {
    const copies = mirror ? new Set([file, join(mirror, record.fileName)]) : [file]
    for (const copy of copies) if (await isSound({ record, file: copy })) return { record, file: copy }
    recordDiagnostic('warn', 'recovery', `The backup ${record.fileName} is not whole`)
  }
  return undefined
}

/** Damage that nobody noticed is in every backup since, and those have pushed the sound ones off the list. */
async function findUnlisted(databaseFile: string, listed: readonly FoundBackup[]): Promise<FoundBackup[]> {
  const folder = resolveBackupsDirectory(databaseFile)
  const known = new Set(listed.map(({ record }) => record.id))
  return (await recordsOfFiles(folder))
    .filter(({ id }) => !known.has(id))
    .sort(newestFirst)
    .map(record => ({ record, file: fileIn(folder, record) }))
}

async function isSound({ record, file }: FoundBackup): Promise<boolean> {
  try {
    if (!(await validateWhole(file, record)).valid) return false
    readBackedUpShop(file)
    return true
  } catch (failure) {
    recordError('recovery', failure) // such as a disk that fails in the middle of the file
    return false
  }
}
