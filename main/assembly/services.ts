import { accessHandlers, createPhase1Services } from '#main/access/index.ts'
import { registerHandlers } from '#main/runtime/index.ts'
import type { Application } from './application.ts'
import { createFirstCloudAdministrator } from './first-cloud-administrator.ts'
import { runtimeHandlers } from './runtime-handlers.ts'

/** Builds the services of every subsystem on the working database, in the order in which they need each other. */
export async function assembleServices(application: Application): Promise<void> {
  const { cloudMode, databaseRuntime, host, router } = application
  if (!databaseRuntime) throw new Error('The services need an open database')
  const db = databaseRuntime.client

  const access = createPhase1Services(db, {
    secureStorage: host.secureStorage,
    userDataFolder: host.folders.userData,
  })
  application.phase1Services = access
  router.resolveActorsWith(() => access.authorization.getAuthenticatedUser())
  access.bootstrap.seedSystemAccess()
  if (cloudMode) await createFirstCloudAdministrator(access)

  registerHandlers(router, [...runtimeHandlers(application, databaseRuntime), ...accessHandlers(access)])
}
