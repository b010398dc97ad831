import type { BusinessTrack } from '#contract/business-track.ts'
import { holdsBackups, numbersBeside, requireShopFile } from '#main/backup/index.ts'
import {
  alignProductVat,
  attempt,
  DamagedDatabase,
  type DatabaseOptions,
  type DatabaseRuntime,
  type Db,
  dataRootOf,
  holdsData,
  readStorageStatus,
  recordDiagnostic,
  recordError,
  runSqliteMaintenance,
} from '#main/runtime/index.ts'
import { givenNumbers, goOnAbove } from '#main/settings/index.ts'
import { archivePreSplitDatabase } from './archive-before-split.ts'
import { assignEarlierConnection } from './assign-connection.ts'
import { NOTICES, type TellUser } from './notices.ts'
import { openTrackDatabase } from './open-track-database.ts'
import { restoreTrackState } from './restore-track-state.ts'
import { copySharedRows } from './shared-rows.ts'
import {
  findTrackState,
  stateOfOpen,
  type TrackState,
  trackDatabaseFilePath,
  writeTrackState,
} from './track-state.ts'
import { tellOfWaitingEInvoices } from './waiting-e-invoices.ts'

/** The database to work on, and its track; the device database has none. */
interface WorkingDatabase {
  readonly runtime: DatabaseRuntime
  readonly track?: BusinessTrack
}

/** Opens the chosen track, else the one used last, else stays on the device database. */
export async function openStartupTrack(
  device: DatabaseRuntime,
  options: DatabaseOptions,
  tellUser: TellUser,
  findMirror?: (track?: BusinessTrack) => Promise<string>,
): Promise<WorkingDatabase> {
  const state = findTrackState(device.filePath) ?? restoreTrackState(device.filePath, tellUser)
  const { lastTrack, nextTrack } = state
  if (nextTrack && !lastTrack) await archivePreSplitDatabase(device, findMirror)
  if (nextTrack && lastTrack && findMirror) {
    const file = trackDatabaseFilePath(device.filePath, nextTrack)
    // where its whole folder is gone, or another till's documents lie here, only its owner knows whether it is new
    if (!holdsData(file)) requireShopFile(file, await holdsBackups(() => findMirror(nextTrack)))
  }
  const working = openWorkingDatabase(device, state, options, tellUser)
  const { runtime, track } = working
  if (track) {
    attempt('online-orders', () => assignEarlierConnection(device.filePath, track))
    const { freeBytes } = await readStorageStatus(dataRootOf(device.filePath))
    runSqliteMaintenance(runtime, freeBytes)
    recordDiagnostic('info', 'database', `Using the ${track} database at ${runtime.filePath}`)
  }
  return working
}

function openWorkingDatabase(
  device: DatabaseRuntime,
  state: TrackState,
  options: DatabaseOptions,
  tellUser: TellUser,
): WorkingDatabase {
  const { lastTrack, nextTrack, splitAt } = state
  const open = (track: BusinessTrack): WorkingDatabase => ({
    track,
    runtime: openTrackDatabase(device.filePath, track, state, options),
  })
  const openLast = () => (lastTrack ? open(lastTrack) : { runtime: device })
  if (!nextTrack || nextTrack === lastTrack) return openLast()

  const next = tryToOpen(() => open(nextTrack))
  if (!next) {
    const last = openLast()
    // where this fails, the next start tries the choice again
    attempt('database-track', () => writeTrackState(device.filePath, { ...state, nextTrack: undefined }))
    tellUser(lastTrack ? NOTICES.dropped(nextTrack) : NOTICES.notSetUp(nextTrack))
    return last
  }
  const last = tryToOpen(openLast, next)
  const entered = attempt('database-track-shared', () => {
    // without the shared rows, this track would issue invoice numbers that the other has used
    if (last) copySharedRows(last.runtime.client, next.runtime.client, nextTrack)
    alignProductVat(next.runtime.client, options) // the rate came with the shared rows
    writeTrackState(device.filePath, stateOfOpen(device.filePath, nextTrack, splitAt))
    return true
  })
  if (!last) {
    if (lastTrack) goOnAboveBackups(next.runtime.client, trackDatabaseFilePath(device.filePath, lastTrack))
    tellUser(NOTICES.unchecked(nextTrack))
    return next
  }
  if (!entered) tellUser(lastTrack ? NOTICES.postponed(nextTrack) : NOTICES.notSetUp(nextTrack))
  else if (lastTrack) tellOfWaitingEInvoices(last.runtime.client, lastTrack, tellUser)
  const [working, left] = entered ? [next, last] : [last, next]
  if (left.track) left.runtime.disconnect()
  return working
}

/** What lies beside a database that can't be opened for now knows most of the numbers that it has given. */
function goOnAboveBackups(db: Db, unread: string): void {
  const last = Math.max(0, ...numbersBeside(unread).map(({ lastInvoice }) => lastInvoice.number))
  db.transaction(tx => goOnAbove(tx, last, givenNumbers(tx).lastPurchase))
}

/** A damaged database has a way back to its backups, so no other business opens in its place. */
function tryToOpen(open: () => WorkingDatabase, openAlready?: WorkingDatabase): WorkingDatabase | undefined {
  try {
    return open()
  } catch (failure) {
    if (failure instanceof DamagedDatabase) {
      openAlready?.runtime.disconnect()
      throw failure
    }
    recordError('database-track', failure)
    return undefined
  }
}
