import { accessHandlers, createPhase1Services, type Phase1Services } from '#main/access/index.ts'
import { type DatabaseRuntime, type Handler, registerHandlers } from '#main/runtime/index.ts'
import { supportHandlers } from '#main/support/index.ts'
import { trackHandlers } from '#main/tracks/index.ts'
import type { Application } from './application.ts'
import { createFirstCloudAdministrator } from './first-cloud-administrator.ts'
import { runtimeHandlers } from './runtime-handlers.ts'

/** Builds the services of every subsystem on the working database, in the order in which they need each other. */
export async function assembleServices(application: Application, database: DatabaseRuntime): Promise<void> {
  const { cloudMode, host, router } = application

  const access = createPhase1Services(database.client, {
    secureStorage: host.secureStorage,
    userDataFolder: host.folders.userData,
  })
  application.phase1Services = access
  router.resolveActorsWith(() => access.authorization.getAuthenticatedUser())
  access.bootstrap.seedSystemAccess()
  if (cloudMode) application.canCreateAdministrator = await createFirstCloudAdministrator(access)

  registerHandlers(router, handlerTable(application, database, access))
}

/** Every request that has an answer. A subsystem joins with its own rows. */
export const handlerTable = (
  application: Omit<Application, 'router'>,
  database: DatabaseRuntime,
  access: Phase1Services,
): readonly Handler[] => [
  ...runtimeHandlers(application, database),
  ...accessHandlers(access),
  ...supportHandlers({ ...application, databasePath: database.filePath }),
  ...trackHandlers(application, (application.deviceRuntime ?? database).filePath),
]
