import { readBackupIndex, resolveBackupsDirectory } from '#main/settings/index.ts'

interface BackupSummary {
  readonly count: number
  readonly lastAt: string | null
}

/** Null when it can't be told: a report is wanted most when something is broken. */
export function getBackupSummary(databasePath: string): BackupSummary | null {
  try {
    const { items } = readBackupIndex(resolveBackupsDirectory(databasePath))
    const times = items.map(({ createdAt }) => createdAt).sort()
    return { count: items.length, lastAt: times.at(-1) ?? null }
  } catch {
    return null
  }
}
