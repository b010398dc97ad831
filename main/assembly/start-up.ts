import { join } from 'node:path'
import { backupMirrorRoot } from '#main/backup/index.ts'
import { reconcileBatchesOnce } from '#main/catalog/index.ts'
import { WebServer } from '#main/remote/index.ts'
import { attempt, type DatabaseRuntime, recordDiagnostic } from '#main/runtime/index.ts'
import { type Notice, openDeviceDatabase, openStartupTrack } from '#main/tracks/index.ts'
import type { Application } from './application.ts'
import { databaseOptions } from './database-options.ts'
import { keepCurrent } from './keep-current.ts'
import { createWindow } from './main-window.ts'
import { requestedSelfChecks } from './self-checks/index.ts'
import { assembleServices } from './services.ts'
import { WINDOW_FRAME } from './window-frame.ts'

/** Brings the application up, step by step; the first failure ends the start. */
export async function initializeApplication(application: Application): Promise<void> {
  const { cloudMode, runMode } = application
  recordDiagnostic('info', 'app', `Starting ${runMode} desktop runtime`)
  await assembleServices(application, await openWorkingDatabase(application))
  if (cloudMode) await openWebServer(application)
  else await createWindow(application)
  // not awaited: nobody at the counter waits for a phone
  void application.phoneServer?.startIfPaired()
  if (!cloudMode) keepCurrent(application)
  recordDiagnostic('info', 'app', 'Secure renderer window created')
}

/** The database of the business track; the device database while there is none. */
async function openWorkingDatabase(application: Application): Promise<DatabaseRuntime> {
  const options = databaseOptions(application.host)
  const tell = (notice: Notice) => tellUser(application, notice)
  const device = await openDeviceDatabase(options, tell)
  application.deviceRuntime = device
  application.databaseRuntime = device
  // self-checks stay on the device database and don't touch the track databases
  if (requestedSelfChecks(options.installed).length > 0) return device
  const { runtime, track } = await openStartupTrack(
    device,
    options,
    tell,
    application.cloudMode ? undefined : track => backupMirrorRoot(application.host, track),
  )
  application.openTrack = track
  application.databaseRuntime = runtime
  attempt('inventory-batch-reconcile', () => reconcileBatches(runtime))
  return runtime
}

function reconcileBatches({ client }: DatabaseRuntime): void {
  const trimmed = reconcileBatchesOnce(client)
  if (trimmed > 0)
    recordDiagnostic('info', 'inventory', `batch quantities reconciled with stock (${trimmed} units)`)
}

function tellUser({ cloudMode, host }: Application, { en, ar }: Notice): void {
  recordDiagnostic('warn', 'database', en)
  // not awaited: start-up continues while the dialog is open
  if (!cloudMode) void host.showError(WINDOW_FRAME.title, `${ar}\n\n${en}`)
}

async function openWebServer(application: Application): Promise<void> {
  const port = Number(process.env.KOLVEN_PORT ?? '')
  if (!Number.isInteger(port) || port < 1024 || port > 65_535)
    throw new Error('KOLVEN_PORT must be 1024..65535')
  const { host, accessServices, router } = application
  application.webServer = new WebServer({
    rendererDir: join(host.folders.application, 'dist', 'screens'),
    origin: process.env.KOLVEN_PUBLIC_ORIGIN ?? '',
    cookiePath: process.env.KOLVEN_COOKIE_PATH,
    router,
    getUser: () => accessServices?.authorization.getAuthenticatedUser() ?? null,
    log: message => recordDiagnostic('warn', 'cloud', message),
  })
  await application.webServer.start(port)
  recordDiagnostic('info', 'cloud', 'Cloud tenant ready on loopback')
}
