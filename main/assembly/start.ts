import { startMessages } from '#contract/messages/start-messages.ts'
import type { DesktopHost } from '#host/desktop-host.ts'
import { DeviceKeyFile, getKeyFilePath, watchDeviceKey } from '#main/remote/index.ts'
import {
  BackgroundJobs,
  initializeDiagnosticsRuntime,
  initializeLogger,
  RequestRouter,
  Restart,
  recordError,
  registerReportHandler,
  resolveBackendConfig,
} from '#main/runtime/index.ts'
import { registerSuspendRefusal } from '#main/sales/index.ts'
import type { Application } from './application.ts'
import { closeDataFolder } from './close-data-folder.ts'
import { readEnvironment } from './environment.ts'
import { openHostedWorkspace } from './hosted-workspace.ts'
import { keepCurrent } from './keep-current.ts'
import { startBulkImportCheck } from './self-checks/index.ts'
import { isBulkImportCheck } from './self-checks/requested.ts'
import { reasonOfFailedStart } from './start-failure.ts'
import { offerRecovery } from './start-recovery.ts'
import { initializeApplication } from './start-up.ts'
import { tearDown } from './teardown.ts'
import { WINDOW_FRAME } from './window-frame.ts'

/** Runs the application; a start that fails says why and ends the process. */
export async function start(host: DesktopHost, cloudMode: boolean): Promise<void> {
  try {
    const application = load(host, cloudMode)
    host.onQuit(() => tearDown(application))
    if (isBulkImportCheck(host.installed)) return startBulkImportCheck(application)
    if (!cloudMode) host.onAllWindowsClosed(() => host.quit())
    if (!cloudMode && (await openHostedWorkspace(application))) return keepCurrent(application)
    await initializeApplication(application).catch(failure => offerRecovery(application, failure))
  } catch (failure) {
    recordError('app', failure)
    const text = failure instanceof Error ? failure.message : String(failure)
    const reason = await reasonOfFailedStart(failure, host.folders.userData)
    if (cloudMode) {
      console.error(reason ? `${reason.en}\n${text}` : text)
      host.exit(1)
    }
    const { ar, en } = reason ?? startMessages.unknown
    await host.showError(WINDOW_FRAME.title, [ar, en, text].join('\n\n'))
    host.quit()
  }
}

function load(host: DesktopHost, cloudMode: boolean): Application {
  const { userData } = host.folders
  const logFile = initializeLogger(userData, !host.installed && process.env.APP_ENV !== 'production')
  closeDataFolder(host.folders)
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
