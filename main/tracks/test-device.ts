/*
 * Plays the device of one shop for the track tests, with a temporary data folder that outlasts
 * each run. A start ends the run before, opens the device database and then the track, and
 * registers the track handlers on a router. Tests can therefore change files between two starts
 * and see what the next one makes of them. Notices and requests to end the process collect over
 * all starts.
 */
import { join } from 'node:path'
import { onTestFinished } from 'vitest'
import type { BusinessTrack } from '#contract/business-track.ts'
import { SYSTEM_USER } from '#main/access/index.ts'
import { Recovery } from '#main/backup/index.ts'
import { openReadyDatabase, RequestRouter, Restart, registerHandlers } from '#main/runtime/index.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import '#main/testing/programming-errors.ts'
import { testClient } from '#main/testing/test-client.ts'
import { findWayBack } from './find-way-back.ts'
import { trackHandlers } from './handlers.ts'
import type { TellUser } from './notices.ts'
import { openDeviceDatabase } from './open-device-database.ts'
import { openStartupTrack } from './open-startup-track.ts'
import type { TrackedApplication } from './track-change.ts'
import { otherTrackDatabases } from './track-state.ts'

const projectRoot = join(import.meta.dirname, '../..')

/** The data folder of one shop, which lives through as many starts as a test needs. */
export class TestDevice {
  readonly folder = temporaryFolder()
  /** What the user was told, in English. */
  readonly told: string[] = []
  /** How the running process was asked to end. */
  readonly ended: string[] = []
  /**
   * Runs in the order of registration, and is emptied by stop so that no listener runs twice.
   */
  #whenQuitting: (() => void)[] = []
  /**
   * Field initialisers run from top to bottom, so the folder has to be declared above this.
   */
  readonly #options = { installed: false, userDataPath: this.folder, projectRoot, resourcesPath: '' }

  constructor() {
    onTestFinished(() => this.stop())
  }

  stop(): void {
    for (const listener of this.#whenQuitting) listener()
    this.#whenQuitting = []
  }

  /** Ends the running process, if there is one, and starts the next. */
  async start(
    mode: Partial<TrackedApplication> = {},
    findMirror?: (track?: BusinessTrack) => Promise<string>,
  ) {
    this.stop()
    const options = this.#options
    const tell: TellUser = ({ en }) => this.told.push(en)
    const device = await openDeviceDatabase(options, tell)
    // Registered before the track is opened: if that step rejects, the next stop still closes the
    // device database.
    this.#whenQuitting.push(() => device.disconnect())
    const { runtime, track } = await openStartupTrack(device, options, tell, findMirror)
    // On a device without a track both runtimes are the same object, which is then disconnected
    // twice.
    this.#whenQuitting.push(() => runtime.disconnect())

    const host = {
      onQuit: (listener: () => void) => void this.#whenQuitting.push(listener),
      quit: () => void this.ended.push('quit'),
      relaunch: async () => this.ended.push('relaunch') as never,
    }
    const router = new RequestRouter()
    router.resolveActorsWith(() => SYSTEM_USER)
    const { cloudMode = false } = mode
    // The mode is spread last, so a test can replace any of these values.
    const application = { cloudMode, openTrack: track, restart: new Restart(host, cloudMode), ...mode }
    registerHandlers(router, trackHandlers(application, device.filePath))
    const { request } = testClient(router)
    return {
      db: runtime.client,
      track: async () => (await request('settings:get-track')).track,
      choose: (track: BusinessTrack) => request('settings:set-track', { track }),
    }
  }

  /** What the window's page stands on when the next start fails on this database. */
  recoveryOf(databaseFile: string, findMirror: () => Promise<string>): Recovery {
    // Must be the path that start uses, since tracks are recognised by comparing whole paths.
    const deviceDatabase = this.file('brisk-counter.db')
    const host = { onQuit() {}, quit() {}, relaunch: async () => undefined as never }
    const restart = new Restart(host, false)
    // Keeps a pending restart from outliving the run.
    this.#whenQuitting.push(() => restart.cancel())
    return new Recovery({
      databaseFile,
      restart,
      findMirror,
      otherDatabases: otherTrackDatabases(deviceDatabase, databaseFile),
      returnToOther: findWayBack(deviceDatabase, databaseFile),
      // Closed again at once, because the next start opens the file itself.
      createDatabase: file =>
        openReadyDatabase({ ...this.#options, databaseFileOverride: file }).disconnect(),
    })
  }

  file(...path: string[]): string {
    return join(this.folder, ...path)
  }
}
