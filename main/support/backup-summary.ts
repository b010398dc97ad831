import { readBackupIndex, resolveBackupsDirectory } from '#main/backup/index.ts'

interface BackupSummary {
  readonly count: number
  readonly lastAt: string | null
}

/** Null if the backups can't be read: the report must work when something is broken. */
export function getBackupSummary(databasePath: string): BackupSummary | null {
  try {
    const backups = readBackupIndex(resolveBackupsDirectory(databasePath))
    return { count: backups.length, lastAt: backups[0]?.createdAt ?? null }
  } catch {
    return null
  }
}
