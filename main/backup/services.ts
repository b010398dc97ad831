/*
 * Builds the backup and restore services around one database and hands the recurring work to the
 * background jobs. Both jobs first run after 15 seconds, then hourly.
 */
import type { BackgroundJobs } from '#main/runtime/index.ts'
import { type BackupOptions, BackupService } from './backup-service.ts'
import type { MissingSales } from './missing-sales/missing-sales.ts'
import { type RestoredApplication, RestoreService } from './restore-service.ts'

const HOUR_MS = 3_600_000
/** The start needs the disk for itself. */
const FIRST_AFTER_MS = 15_000

interface BackupServicesOptions extends RestoredApplication, BackupOptions {
  readonly jobs: BackgroundJobs
  readonly missingSales: MissingSales
}

export type BackupServices = ReturnType<typeof createBackupServices>

export function createBackupServices(options: BackupServicesOptions) {
  const backups = new BackupService(options.database, options)
  const hourly = { scope: 'backup', firstAfterMs: FIRST_AFTER_MS, everyMs: HOUR_MS }
  options.jobs.add({ ...hourly, run: signal => backups.createAutomaticWhenDue(signal) })
  options.jobs.add({ ...hourly, run: () => backups.makeRoom() })
  // Creating the restore service already clears away what an interrupted restore left, so that
  // happens at once and not with the first job.
  return { backups, missingSales: options.missingSales, restore: new RestoreService(options, backups) }
}
