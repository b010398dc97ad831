import { disconnectDatabase, unregisterHandlers } from '#main/runtime/index.ts'
import type { Application } from './application.ts'

/** Closes whatever start-up has built, also after a start that failed halfway. */
export async function tearDown(application: Application): Promise<void> {
  application.stopDiagnostics?.()
  await closeShop(application)
}

/** Lets go of the databases, and of all that works on them. */
export async function closeShop(application: Application): Promise<void> {
  const browsersGone = application.webServer?.stop()
  unregisterHandlers(application.router)
  await Promise.all([
    application.jobs.stop(),
    application.printRunner?.close(),
    application.phoneServer?.stop(),
    application.databaseRuntime?.stopReads(),
  ])
  if (application.databaseRuntime) disconnectDatabase(application.databaseRuntime)
  if (application.deviceRuntime && application.deviceRuntime !== application.databaseRuntime)
    disconnectDatabase(application.deviceRuntime)
  application.databaseRuntime = application.deviceRuntime = undefined
  await browsersGone
}
