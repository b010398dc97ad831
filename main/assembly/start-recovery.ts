import { backupMirrorRoot, Recovery, recoveryHandlers } from '#main/backup/index.ts'
import {
  DamagedDatabase,
  isDamage,
  openReadyDatabase,
  recordDiagnostic,
  registerHandlers,
  resolveDatabaseFilePath,
} from '#main/runtime/index.ts'
import { findWayBack, otherTrackDatabases, trackOfDatabase } from '#main/tracks/index.ts'
import type { Application } from './application.ts'
import { databaseOptions } from './database-options.ts'
import { createWindow } from './main-window.ts'
import { requestedSelfChecks } from './self-checks/index.ts'
import { closeShop } from './teardown.ts'

/** The page that the window shows in place of the shop. */
const RECOVERY_PAGE = '#recovery'

/**
 * For a start that failed on a damaged database: the window offers the way back to a backup in place of the shop. Any other
 * failure is thrown again.
 */
export async function offerRecovery(application: Application, failure: unknown): Promise<void> {
  const { cloudMode, host, restart, router } = application
  const databaseFile = damagedFile(application, failure)
  if (!databaseFile || requestedSelfChecks(host.installed).length > 0) throw failure
  recordDiagnostic('error', 'database', `The database ${databaseFile} is damaged or gone`)
  await closeShop(application)

  const deviceDatabase = resolveDatabaseFilePath(databaseOptions(host))
  const track = trackOfDatabase(deviceDatabase, databaseFile)
  const returnToOther = findWayBack(deviceDatabase, databaseFile)
  const findMirror = cloudMode ? undefined : () => backupMirrorRoot(host, track)
  const otherDatabases = otherTrackDatabases(deviceDatabase, databaseFile)
  const createDatabase = (file: string) =>
    openReadyDatabase({ ...databaseOptions(host), databaseFileOverride: file }).disconnect()
  const recovery = new Recovery({
    databaseFile,
    otherDatabases,
    restart,
    returnToOther,
    findMirror,
    createDatabase,
  })
  if (cloudMode) {
    returnToOther?.() // nobody could press the button for it
    throw new Error(await recovery.inWords(), { cause: failure })
  }
  router.resolveActorsWith(() => null)
  registerHandlers(router, recoveryHandlers(recovery))
  await createWindow(application, RECOVERY_PAGE)
}

/** Damage can also show later than at the opening, when the services read their tables. */
function damagedFile({ databaseRuntime }: Application, failure: unknown): string | undefined {
  if (failure instanceof DamagedDatabase) return failure.file
  return isDamage(failure) ? databaseRuntime?.filePath : undefined
}
