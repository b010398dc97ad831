import { readBackupIndex, resolveBackupsDirectory } from '#main/settings/index.ts'

interface BackupSummary {
  readonly count: number
  readonly lastAt: string | null
}

/** Null if the backups can't be read: the report must work when something is broken. */
export function getBackupSummary(databasePath: string): BackupSummary | null {
  try {
    const { items } = readBackupIndex(resolveBackupsDirectory(databasePath))
    const times = items.map(({ createdAt }) => createdAt).sort()
    return { count: items.length, lastAt: times.at(-1) ?? null }
  } catch {
    return null
  }
}
