import { dirname, join } from 'node:path'
import { createDesktopHost } from '#host/index.ts'
import type { Application } from './assembly/application.ts'
import { readEnvironment } from './assembly/environment.ts'
import { initializeApplication } from './assembly/start-up.ts'
import { tearDown } from './assembly/teardown.ts'
import { DeviceKeyFile, getKeyFilePath, watchDeviceKey } from './remote/index.ts'
import {
  initializeDiagnosticsRuntime,
  initializeLogger,
  RequestRouter,
  recordError,
  registerReportHandler,
  resolveBackendConfig,
} from './runtime/index.ts'

const APP_NAME = 'KOLVENPOS'
const DATA_DIR_NAME = 'ORBIPOS'

const cloudMode = process.env.KOLVEN_CLOUD === '1'
const host = createDesktopHost({ application: dirname(import.meta.dirname) })
if (host.installed && !host.folders.userDataIsGiven)
  host.useUserDataFolder(join(host.folders.applicationData, DATA_DIR_NAME))

if (cloudMode || host.requestSingleInstance()) await start()
else host.exit(0)

async function start(): Promise<void> {
  try {
    const application = load()
    host.onQuit(() => tearDown(application))
    if (!cloudMode) host.onAllWindowsClosed(() => host.quit())
    await initializeApplication(application)
  } catch (failure) {
    recordError('app', failure)
    if (cloudMode) host.exit(1)
    await host.showError(APP_NAME, failure instanceof Error ? failure.message : String(failure))
    host.quit()
  }
}

function load(): Application {
  const { userData } = host.folders
  initializeLogger(userData, !host.installed && process.env.APP_ENV !== 'production')
  const runMode = readEnvironment(host.installed)
  const stopDiagnostics = initializeDiagnosticsRuntime({
    userDataFolder: userData,
    version: host.version,
    production: runMode === 'production',
    backend: resolveBackendConfig(),
    readDeviceKey: watchDeviceKey(new DeviceKeyFile(getKeyFilePath(userData), host.secureStorage)),
    environment: process.env,
  })
  const router = new RequestRouter()
  registerReportHandler(router)
  return { host, cloudMode, runMode, router, stopDiagnostics }
}
