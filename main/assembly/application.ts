import type { BusinessTrack } from '#contract/business-track.ts'
import type { DesktopHost, HostWindow, WindowOptions } from '#host/desktop-host.ts'
import type { AccessServices } from '#main/access/index.ts'
import type { PrintRunner } from '#main/documents/index.ts'
import type { DeviceKey, PosSyncServer, WebServer } from '#main/remote/index.ts'
import type { BackgroundJobs, DatabaseRuntime, RequestRouter, Restart } from '#main/runtime/index.ts'
import type { UpdateController } from '#main/updates/index.ts'
import type { RunMode } from './environment.ts'

/** The parts of the running process. Start-up fills them in; teardown closes those that are set. */
export interface Application {
  readonly host: DesktopHost
  readonly cloudMode: boolean
  readonly runMode: RunMode
  readonly router: RequestRouter
  readonly jobs: BackgroundJobs
  readonly restart: Restart
  readonly logFile: string
  /** Only `npm start` has one, which builds the screens anew; otherwise the window gets the built files. */
  readonly serveScreens?: WindowOptions['serve']
  /** Undefined while this device isn't registered with the central server. */
  readonly readDeviceKey: () => DeviceKey | undefined
  stopDiagnostics?: () => void
  /** The database that is opened first at every start. */
  deviceRuntime?: DatabaseRuntime
  /** The database that every service works on. */
  databaseRuntime?: DatabaseRuntime
  /** The business track in force: the one whose database is open. */
  openTrack?: BusinessTrack
  /** Cloud: the environment holds credentials for the first administrator of a new database. */
  canCreateAdministrator?: boolean
  accessServices?: AccessServices
  printRunner?: PrintRunner
  mainWindow?: HostWindow
  webServer?: WebServer
  phoneServer?: PosSyncServer
  updater?: UpdateController | undefined
}
