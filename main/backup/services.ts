import type { BackgroundJobs } from '#main/runtime/index.ts'
import { BackupService } from './backup-service.ts'
import { type RestoredApplication, RestoreService } from './restore-service.ts'

const HOUR_MS = 3_600_000
/** The start needs the disk for itself. */
const FIRST_AFTER_MS = 15_000

interface BackupOptions extends RestoredApplication {
  readonly jobs: BackgroundJobs
  /** Absent: there is no second copy. */
  readonly findMirror?: () => Promise<string>
}

export type BackupServices = ReturnType<typeof createBackupServices>

export function createBackupServices(options: BackupOptions) {
  const backups = new BackupService(options.database, options.findMirror)
  options.jobs.add({
    scope: 'backup',
    firstAfterMs: FIRST_AFTER_MS,
    everyMs: HOUR_MS,
    run: signal => backups.createAutomaticWhenDue(signal),
  })
  return { backups, restore: new RestoreService(options, backups) }
}
