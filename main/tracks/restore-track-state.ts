import { statSync } from 'node:fs'
import { businessTrackSchema } from '#contract/business-track.ts'
import { isKnownShop, numbersBeside } from '#main/backup/index.ts'
import { holdsData, type Reader } from '#main/runtime/index.ts'
import { invoiceSequences } from '#main/settings/tables.ts'
import { askDatabase, askUndamaged } from './ask-database.ts'
import { NOTICES, type TellUser } from './notices.ts'
import {
  stateOfOpen,
  type TrackState,
  trackDatabaseFilePath,
  UNSPLIT,
  writeTrackState,
} from './track-state.ts'

/**
 * Rebuilds a lost state file: the track with the highest invoice counter was used last, also if its database is gone.
 * Treating the loss as a first split would overwrite that track's shared rows with the device database's old ones. Fails with
 * a damaged track, which may be the one used last.
 */
export function restoreTrackState(deviceDatabase: string, tellUser: TellUser): TrackState {
  const [last] = businessTrackSchema.options
    .map(track => ({ track, file: trackDatabaseFilePath(deviceDatabase, track) }))
    .filter(({ file }) => holdsData(file) || isKnownShop(file))
    // read the modification time first: opening a database may change it
    .map(({ track, file }) => ({
      track,
      file,
      changedAt: changedAt(file),
      nextNumber: nextNumberIn(file, askUndamaged),
    }))
    .sort((one, other) => other.nextNumber - one.nextNumber || other.changedAt - one.changedAt)
  // a counter below the device database's means a split that was never finished
  if (!last || last.nextNumber < nextNumberIn(deviceDatabase, askDatabase)) return UNSPLIT

  const state = stateOfOpen(deviceDatabase, last.track)
  writeTrackState(deviceDatabase, state)
  if (holdsData(last.file)) tellUser(NOTICES.restored(last.track))
  return state
}

/** Of a database that is gone, what lies beside it may know. */
const nextNumberIn = (file: string, ask: typeof askDatabase): number =>
  holdsData(file)
    ? (ask(file, nextNumberOf) ?? 0)
    : Math.max(0, ...numbersBeside(file).map(({ lastInvoice }) => lastInvoice.number + 1))

const nextNumberOf = (db: Reader): number | undefined => db.select().from(invoiceSequences).get()?.nextNumber

const changedAt = (file: string): number =>
  Math.max(...[file, `${file}-wal`].map(each => statSync(each, { throwIfNoEntry: false })?.mtimeMs ?? 0))
