import { join } from 'node:path'
import { WebServer } from '#main/remote/index.ts'
import {
  checkDatabaseConnection,
  createDatabaseRuntime,
  type DatabaseRuntime,
  ensureDatabaseReady,
  recordDiagnostic,
} from '#main/runtime/index.ts'
import type { Application } from './application.ts'
import { createWindow } from './main-window.ts'
import { assembleServices } from './services.ts'

/** Brings the application up, step by step; the first failure ends the start. */
export async function initializeApplication(application: Application): Promise<void> {
  const { cloudMode, runMode } = application
  recordDiagnostic('info', 'app', `Starting ${runMode} desktop runtime`)
  await assembleServices(application, openDeviceDatabase(application))
  if (cloudMode) await openWebServer(application)
  else await createWindow(application)
  recordDiagnostic('info', 'app', 'Secure renderer window created')
}

function openDeviceDatabase(application: Application): DatabaseRuntime {
  const { installed, folders } = application.host
  const runtime = createDatabaseRuntime({
    installed,
    userDataPath: folders.userData,
    projectRoot: folders.application,
    databaseFileOverride: process.env.GANTRIX_STORE_SMOKE_DB,
  })
  application.deviceRuntime = runtime
  application.databaseRuntime = runtime
  recordDiagnostic('info', 'database', `Using SQLite file at ${runtime.filePath}`)
  ensureDatabaseReady(runtime, {
    installed,
    projectRoot: folders.application,
    resourcesPath: folders.resources,
  })
  const { state, message } = checkDatabaseConnection(runtime)
  if (state !== 'connected') throw new Error(message)
  return runtime
}

async function openWebServer(application: Application): Promise<void> {
  const port = Number(process.env.KOLVEN_PORT ?? '')
  if (!Number.isInteger(port) || port < 1024 || port > 65_535)
    throw new Error('KOLVEN_PORT must be 1024..65535')
  const { host, phase1Services, router } = application
  application.webServer = new WebServer({
    rendererDir: join(host.folders.application, 'dist', 'screens'),
    origin: process.env.KOLVEN_PUBLIC_ORIGIN ?? '',
    cookiePath: process.env.KOLVEN_COOKIE_PATH,
    router,
    getUser: () => phase1Services?.authorization.getAuthenticatedUser() ?? null,
    log: message => recordDiagnostic('warn', 'cloud', message),
  })
  await application.webServer.start(port)
  recordDiagnostic('info', 'cloud', 'Cloud tenant ready on loopback')
}
