/*
 * Checks a backup file against its record and turns the findings into a result with one message.
 * The quick check looks for the file, reads its first bytes and compares the checksum; it has
 * SQLite go through the content only if the record holds no checksum. The thorough check builds on
 * the quick one and adds the SQLite check that a matching checksum had skipped.
 */
import { existsSync } from 'node:fs'
import { open, stat } from 'node:fs/promises'
import type { BackupRecord, BackupValidationResult } from '#contract/backup.ts'
import { backupMessages } from '#contract/messages/backup-messages.ts'
import type { Message } from '#contract/messages/message.ts'
import { isSoundDatabase, sha256OfFile } from '#main/runtime/index.ts'

const SQLITE_HEADER = Buffer.from('SQLite format 3\0')

/** Compares a backup's file with what the list says of it. SQLite checks the content where no checksum can. */
export async function validateBackup(
  file: string,
  { id, checksumSha256 }: BackupRecord,
): Promise<BackupValidationResult> {
  const fileExists = existsSync(file)
  const hasChecksum = checksumSha256 !== null
  // The order matters: a missing file is never opened, and the header is read before SQLite gets
  // the file.
  const sqliteHeaderValid =
    fileExists && (await isValidSqliteFile(file)) && (hasChecksum || (await isSoundDatabase(file)))
  // Null means that there is no checksum to compare, which still counts as valid below; a missing
  // file gives false.
  const checksumMatches = fileExists && (hasChecksum ? (await sha256OfFile(file)) === checksumSha256 : null)
  return {
    backupId: id,
    valid: sqliteHeaderValid && checksumMatches !== false,
    fileExists,
    checksumMatches,
    sqliteHeaderValid,
    sizeBytes: fileExists ? (await stat(file)).size : 0,
    message: findingOf({ fileExists, sqliteHeaderValid, checksumMatches }).en,
  }
}

/** Reads the data as well: damage that the shop had already is in its backups too, with the right checksum. */
export async function validateWhole(file: string, record: BackupRecord): Promise<BackupValidationResult> {
  const result = await validateBackup(file, record)
  // A null checksumMatches returns here too, since validateBackup has already run isSoundDatabase
  // in that case.
  if (!result.valid || !result.checksumMatches || (await isSoundDatabase(file))) return result
  return { ...result, valid: false, message: backupMessages.backupDamaged.en }
}

type Checks = Pick<BackupValidationResult, 'fileExists' | 'sqliteHeaderValid' | 'checksumMatches'>

export function findingOf({ fileExists, sqliteHeaderValid, checksumMatches }: Checks): Message {
  if (!fileExists) return backupMessages.backupMissing
  if (!sqliteHeaderValid) return backupMessages.backupNoDatabase
  if (checksumMatches === null) return backupMessages.backupReadable
  return checksumMatches ? backupMessages.backupPassed : backupMessages.backupChanged
}

async function isValidSqliteFile(path: string): Promise<boolean> {
  const file = await open(path)
  try {
    // An empty file leaves the buffer all zero, so it compares as unequal instead of failing.
    const { buffer } = await file.read(Buffer.alloc(SQLITE_HEADER.length), 0, SQLITE_HEADER.length, 0)
    return buffer.equals(SQLITE_HEADER)
  } finally {
    await file.close()
  }
}
