import type { DesktopHost, WindowOptions } from '#host/desktop-host.ts'
import { DeviceKeyFile, getKeyFilePath, watchDeviceKey } from '#main/remote/index.ts'
import {
  BackgroundJobs,
  beforeFirstHttps,
  initializeDiagnosticsRuntime,
  initializeLogger,
  RequestRouter,
  Restart,
  registerReportHandler,
  resolveBackendConfig,
} from '#main/runtime/index.ts'
import { registerSuspendRefusal } from '#main/sales/index.ts'
import type { Application } from './application.ts'
import { closeDataFolder } from './close-data-folder.ts'
import { readEnvironment } from './environment.ts'
import { openHostedWorkspace } from './hosted-workspace.ts'
import { keepCurrent } from './keep-current.ts'
import { checkFiles } from './missing-files.ts'
import { startBulkImportCheck } from './self-checks/index.ts'
import { isBulkImportCheck } from './self-checks/requested.ts'
import { endFailedStart } from './start-failure.ts'
import { offerRecovery } from './start-recovery.ts'
import { initializeApplication } from './start-up.ts'
import { tearDown } from './teardown.ts'

/** Runs the application; a start that fails says why and ends the process. */
export async function start(
  host: DesktopHost,
  cloudMode: boolean,
  serveScreens?: WindowOptions['serve'],
): Promise<void> {
  try {
    beforeFirstHttps(() => host.trustSystemAuthorities())
    const application: Application = { ...load(host, cloudMode), serveScreens }
    host.onQuit(() => tearDown(application))
    await checkFiles(host)
    if (isBulkImportCheck(host.installed)) return startBulkImportCheck(application)
    if (!cloudMode) host.onAllWindowsClosed(() => host.quit())
    if (!cloudMode && (await openHostedWorkspace(application))) return keepCurrent(application)
    await initializeApplication(application).catch(failure => offerRecovery(application, failure))
  } catch (failure) {
    await endFailedStart(host, cloudMode, failure)
  } finally {
    closeDataFolder(host.folders) // last: nobody waits for it, and what the first start has made is there
  }
}

function load(host: DesktopHost, cloudMode: boolean): Application {
  const { userData } = host.folders
  const logFile = initializeLogger(userData, !host.installed && process.env.APP_ENV !== 'production')
  const runMode = readEnvironment(host.installed)
  const jobs = new BackgroundJobs()
  const readDeviceKey = watchDeviceKey(new DeviceKeyFile(getKeyFilePath(userData), host.secureStorage))
  const stopDiagnostics = initializeDiagnosticsRuntime({
    jobs,
    userDataFolder: userData,
    version: host.version,
    production: runMode === 'production',
    backend: resolveBackendConfig(),
    readDeviceKey,
    environment: process.env,
  })
  const router = new RequestRouter()
  registerReportHandler(router)
  registerSuspendRefusal(router)
  const restart = new Restart(host, cloudMode)
  return { host, cloudMode, runMode, router, jobs, restart, logFile, readDeviceKey, stopDiagnostics }
}
