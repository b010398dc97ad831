import type { BusinessTrack, SetTrackInput, SetTrackResult } from '#contract/business-track.ts'
import { refusal } from '#contract/domain-error.ts'
import { accessMessages } from '#contract/messages/access-messages.ts'
import { UserRepository } from '#main/access/index.ts'
import { type Restart, recordDiagnostic } from '#main/runtime/index.ts'
import { askDatabase } from './ask-database.ts'
import {
  findTrackState,
  stateOfOpen,
  trackDatabaseFilePath,
  UNSPLIT,
  writeTrackState,
} from './track-state.ts'

export interface TrackedApplication {
  readonly restart: Restart
  readonly cloudMode: boolean
  /** The track in force. */
  readonly openTrack?: BusinessTrack
  /** Cloud: the environment can give a new database its first administrator. */
  readonly canCreateAdministrator?: boolean
}

/** Records the track that the next start opens, and restarts the application. */
export class TrackChange {
  readonly #application: TrackedApplication
  readonly #deviceDatabase: string

  constructor(application: TrackedApplication, deviceDatabase: string) {
    this.#application = application
    this.#deviceDatabase = deviceDatabase
  }

  set({ track }: SetTrackInput): SetTrackResult {
    const { cloudMode, openTrack, restart } = this.#application
    const restarting = track !== openTrack
    if (restarting && cloudMode) this.#refuseWithoutAdministrator(track)
    const open = openTrack ? stateOfOpen(this.#deviceDatabase, openTrack) : UNSPLIT
    const state = findTrackState(this.#deviceDatabase) ?? open
    writeTrackState(this.#deviceDatabase, { ...state, nextTrack: restarting ? track : undefined })
    restart.cancel()
    if (restarting) {
      const change = `${openTrack ?? 'none'} -> ${track}`
      recordDiagnostic('info', 'database', `track changed ${change}: restarting into its own database`)
      restart.afterAnswer()
    }
    return { track, restarting }
  }

  /** Cloud: without an administrator nobody could sign in to that track, not even to change back. */
  #refuseWithoutAdministrator(track: BusinessTrack): void {
    if (this.#application.canCreateAdministrator) return
    const file = trackDatabaseFilePath(this.#deviceDatabase, track)
    if (askDatabase(file, db => new UserRepository(db).countActiveAdministrators())) return
    throw refusal(accessMessages.otherTrackWithoutAdministrator)
  }
}
