import { readFileSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { z } from 'zod'
import { type BusinessTrack, businessTrackSchema } from '#contract/business-track.ts'
import { isoNow, replaceFile } from '#main/runtime/index.ts'

const TRACK_STATE_FILE = 'track-state.json'

const trackStateSchema = z.object({
  /** The track whose database was opened last, and the file of that database. */
  lastTrack: businessTrackSchema.nullable(),
  lastBook: z.string().min(1).nullable(),
  /** When the device database was first split into a track database. */
  splitAt: z.string().nullable(),
  /** What the next start is to open. */
  nextTrack: businessTrackSchema.optional().catch(undefined),
})
export type TrackState = z.infer<typeof trackStateSchema>

/** It lies beside the device database. */
const statePath = (deviceDatabase: string): string => join(dirname(deviceDatabase), TRACK_STATE_FILE)

export const trackDatabaseFilePath = (deviceDatabase: string, track: BusinessTrack): string =>
  join(dirname(deviceDatabase), track, basename(deviceDatabase))

/** Undefined for the device database. */
export const trackOfDatabase = (deviceDatabase: string, file: string): BusinessTrack | undefined =>
  businessTrackSchema.options.find(track => trackDatabaseFilePath(deviceDatabase, track) === file)

/** The databases of the other tracks, whether or not they exist. */
export const otherTrackDatabases = (deviceDatabase: string, file: string): string[] =>
  businessTrackSchema.options
    .map(track => trackDatabaseFilePath(deviceDatabase, track))
    .filter(each => each !== file)

/** The shop works on the device database. */
export const UNSPLIT: TrackState = { lastTrack: null, lastBook: null, splitAt: null }

/** The shop works on the database of this track. */
export const stateOfOpen = (
  deviceDatabase: string,
  track: BusinessTrack,
  splitAt: string | null = null,
): TrackState => ({
  lastTrack: track,
  lastBook: trackDatabaseFilePath(deviceDatabase, track),
  splitAt: splitAt ?? isoNow(),
})

/** Undefined if the file is missing or unreadable. */
export function findTrackState(deviceDatabase: string): TrackState | undefined {
  try {
    return trackStateSchema.parse(JSON.parse(readFileSync(statePath(deviceDatabase), 'utf8')))
  } catch {
    return undefined
  }
}

export const writeTrackState = (deviceDatabase: string, state: TrackState): void =>
  replaceFile(statePath(deviceDatabase), JSON.stringify(state, null, 2))
