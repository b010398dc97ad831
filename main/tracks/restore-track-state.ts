import { statSync } from 'node:fs'
import { businessTrackSchema } from '#contract/business-track.ts'
import type { Reader } from '#main/runtime/index.ts'
import { invoiceSequences } from '#main/settings/tables.ts'
import { askDatabase, askUndamaged, holdsData } from './ask-database.ts'
import { NOTICES, type TellUser } from './notices.ts'
import {
  stateOfOpen,
  type TrackState,
  trackDatabaseFilePath,
  UNSPLIT,
  writeTrackState,
} from './track-state.ts'

/**
 * Rebuilds a lost state file: the track with the highest invoice counter was used last. Treating the loss as a
 * first split would overwrite that track's shared rows with the device database's old ones. Fails with a damaged track,
 * which may be the one used last.
 */
export function restoreTrackState(deviceDatabase: string, tellUser: TellUser): TrackState {
  const [last] = businessTrackSchema.options
    .map(track => ({ track, file: trackDatabaseFilePath(deviceDatabase, track) }))
    .filter(({ file }) => holdsData(file))
    // read the modification time first: opening a database may change it
    .map(({ track, file }) => ({
      track,
      changedAt: changedAt(file),
      nextNumber: askUndamaged(file, nextNumberOf) ?? 0,
    }))
    .sort((one, other) => other.nextNumber - one.nextNumber || other.changedAt - one.changedAt)
  // a counter below the device database's means a split that was never finished
  if (!last || last.nextNumber < (askDatabase(deviceDatabase, nextNumberOf) ?? 0)) return UNSPLIT

  const state = stateOfOpen(deviceDatabase, last.track)
  writeTrackState(deviceDatabase, state)
  tellUser(NOTICES.restored(last.track))
  return state
}

const nextNumberOf = (db: Reader): number | undefined => db.select().from(invoiceSequences).get()?.nextNumber

const changedAt = (file: string): number =>
  Math.max(...[file, `${file}-wal`].map(each => statSync(each, { throwIfNoEntry: false })?.mtimeMs ?? 0))
