import { existsSync } from 'node:fs'
import type { BusinessTrack } from '#contract/business-track.ts'
import {
  checkDatabaseConnection,
  createDatabaseRuntime,
  type DatabaseFileOptions,
  type DatabaseRuntime,
  dataRootOf,
  ensureDatabaseReady,
  isoNow,
  type MigrationOptions,
  readStorageStatus,
  recordDiagnostic,
  runSqliteMaintenance,
} from '#main/runtime/index.ts'
import { archivePreSplitDatabase } from './archive-before-split.ts'
import { copySharedRows } from './shared-rows.ts'
import { readTrackState, type TrackState, trackDatabaseFilePath, writeTrackState } from './track-state.ts'

export interface TrackDatabaseOptions extends DatabaseFileOptions, MigrationOptions {
  /** Takes a second copy of what is archived. */
  readonly mirrorFolder?: string
}

/** Without what the tracks share, this one would issue invoice numbers that another has used. */
export class SharedRowsError extends Error {}

/** Opens the track's database with what the shop's tracks share, and remembers it as the one used last. */
export async function openTrackDatabase(
  device: DatabaseRuntime,
  track: BusinessTrack,
  options: TrackDatabaseOptions,
): Promise<DatabaseRuntime> {
  const filePath = trackDatabaseFilePath(device.filePath, track)
  const runtime = createDatabaseRuntime({ ...options, databaseFileOverride: filePath })
  try {
    ensureDatabaseReady(runtime, options)
    const { state: connection, message } = checkDatabaseConnection(runtime)
    if (connection !== 'connected') throw new Error(message)
    const { freeBytes } = await readStorageStatus(dataRootOf(device.filePath))
    runSqliteMaintenance(runtime, freeBytes)

    const state = readTrackState(device.filePath)
    if (!state.splitAt) {
      const copies = archivePreSplitDatabase(device, options.mirrorFolder, new Date())
      recordDiagnostic(
        'info',
        'database',
        `track split: archived the shared database (${copies.length} copies)`,
      )
    }
    const source = sharedRowsSource(device.filePath, track, state)
    if (source === device.filePath) takeSharedRows(device, runtime, track, options)
    else if (source) {
      const other = createDatabaseRuntime({ ...options, databaseFileOverride: source })
      try {
        takeSharedRows(other, runtime, track, options)
      } finally {
        other.disconnect()
      }
    }
    const splitAt = state.splitAt ?? isoNow()
    writeTrackState(device.filePath, { lastTrack: track, lastBook: filePath, splitAt })
  } catch (failure) {
    runtime.disconnect()
    throw failure
  }
  recordDiagnostic('info', 'database', `Using the ${track} database at ${filePath}`)
  return runtime
}

/** The database that was in use before this one; none when it is the same. */
export function sharedRowsSource(
  deviceDatabase: string,
  track: BusinessTrack,
  { lastBook, lastTrack, splitAt }: TrackState,
): string | undefined {
  if (!splitAt) return deviceDatabase
  if (!lastTrack || lastTrack === track) return undefined
  const files = [lastBook ?? '', trackDatabaseFilePath(deviceDatabase, lastTrack)]
  return files.find(file => existsSync(file))
}

function takeSharedRows(
  source: DatabaseRuntime,
  target: DatabaseRuntime,
  track: BusinessTrack,
  options: MigrationOptions,
): void {
  try {
    ensureDatabaseReady(source, options)
    const labels = copySharedRows(source.client, target.client, track)
    recordDiagnostic('info', 'database', `shared rows into ${track}: ${labels.join(', ') || 'none'}`)
  } catch (cause) {
    throw new SharedRowsError(`The ${track} database could not take over the shared rows`, { cause })
  }
}
