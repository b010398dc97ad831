import { flushCompileCache } from 'node:module'
import { dirname } from 'node:path'
import { createShopServices, shopHandlers } from '#main/assembly/index.ts'
import {
  AnsweredRequests,
  BackgroundJobs,
  openReadyDatabase,
  RequestRouter,
  registerHandlers,
} from '#main/runtime/index.ts'
import { testClient } from './test-client.ts'

type Options = Omit<Parameters<typeof createShopServices>[1], 'jobs'>

/** Opens the shop in a database file, in a process that a test is going to kill. */
export function openChildShop(file: string, options: Options = {}) {
  flushCompileCache() // Node would write it at the exit, which a killed process never reaches
  const projectRoot = `${import.meta.dirname}/../..`
  const folders = { projectRoot, resourcesPath: projectRoot, userDataPath: dirname(file) }
  const { client } = openReadyDatabase({ ...folders, installed: false, databaseFileOverride: file })
  const services = createShopServices(client, { ...options, jobs: new BackgroundJobs() })
  const router = new RequestRouter()
  router.resolveActorsWith(() => services.access.authorization.getAuthenticatedUser())
  registerHandlers(router, shopHandlers(services), { answered: new AnsweredRequests(client) })
  return { db: client, router, ...testClient(router) }
}
