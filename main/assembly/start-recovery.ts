import { backupMirrorRoot, type DamagedShop, Recovery, recoveryHandlers } from '#main/backup/index.ts'
import {
  openReadyDatabase,
  ProgrammingError,
  recordDiagnostic,
  registerHandlers,
  resolveDatabaseFilePath,
} from '#main/runtime/index.ts'
import { findWayBack, otherTrackDatabases, trackOfDatabase } from '#main/tracks/index.ts'
import type { Application } from './application.ts'
import { damagedFile } from './damaged-file.ts'
import { databaseOptions } from './database-options.ts'
import { createWindow } from './main-window.ts'
import { requestedSelfChecks } from './self-checks/index.ts'
import { closeShop } from './teardown.ts'

/** The pages that the window shows in place of the shop. */
const RECOVERY_PAGE = '#recovery'
const NEW_BUSINESS_PAGE = '#new-business'

/**
 * For a start that failed on a damaged database: the window offers the way back to a backup in place of the shop. Any other
 * failure is thrown again.
 */
export async function offerRecovery(application: Application, failure: unknown): Promise<void> {
  const { cloudMode, host } = application
  const databaseFile = await damagedFile(failure, application.databaseRuntime?.filePath)
  if (!databaseFile || requestedSelfChecks(host.installed).length > 0) throw failure
  await closeShop(application)

  const returnToOther = findWayBack(resolveDatabaseFilePath(databaseOptions(host)), databaseFile)
  const recovery = recoveryOf(application, { databaseFile, returnToOther })
  if (!recovery.isNewHere)
    recordDiagnostic('error', 'database', `The database ${databaseFile} is damaged or gone`)
  if (cloudMode) {
    returnToOther?.() // nobody could press the button for it
    throw new Error(await recovery.inWords(), { cause: failure })
  }
  answerRecovery(application, recovery)
  await createWindow(application, recovery.isNewHere ? NEW_BUSINESS_PAGE : RECOVERY_PAGE)
}

/**
 * For damage that shows while the shop is open: closes it and answers its window's recovery page. Nothing is written, so after
 * a kill the shop opens as it was.
 */
export async function leaveForRecovery(application: Application): Promise<void> {
  const databaseFile = application.databaseRuntime?.filePath
  if (!databaseFile) throw new ProgrammingError('No shop is open')
  recordDiagnostic('warn', 'recovery', `The shop closes, because its database ${databaseFile} is damaged`)
  await closeShop(application)
  answerRecovery(application, recoveryOf(application, { databaseFile, mayReopen: true }))
}

function answerRecovery({ router }: Application, recovery: Recovery): void {
  router.resolveActorsWith(() => null)
  registerHandlers(router, recoveryHandlers(recovery))
}

function recoveryOf(
  { cloudMode, host, restart }: Application,
  shop: Pick<DamagedShop, 'databaseFile' | 'mayReopen' | 'returnToOther'>,
): Recovery {
  const { databaseFile } = shop
  const deviceDatabase = resolveDatabaseFilePath(databaseOptions(host))
  const track = trackOfDatabase(deviceDatabase, databaseFile)
  const findMirror = cloudMode ? undefined : () => backupMirrorRoot(host, track)
  const otherDatabases = otherTrackDatabases(deviceDatabase, databaseFile)
  const createDatabase = (file: string) =>
    openReadyDatabase({ ...databaseOptions(host), databaseFileOverride: file }).disconnect()
  return new Recovery({ ...shop, otherDatabases, restart, findMirror, createDatabase })
}
