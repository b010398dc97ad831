// Run by killed-sale.test.ts, which kills this process while it completes the same sale again and again.

import { writeSync } from 'node:fs'
import { flushCompileCache } from 'node:module'
import { dirname } from 'node:path'
import { createShopServices, shopHandlers } from '#main/assembly/index.ts'
import { BackgroundJobs, openReadyDatabase, RequestRouter, registerHandlers } from '#main/runtime/index.ts'
import { testClient } from '#main/testing/test-client.ts'

flushCompileCache() // Node would write it at the exit, which a killed process never reaches

const [file = '', payload = ''] = process.argv.slice(2)
const projectRoot = `${import.meta.dirname}/../../..`
const folders = { projectRoot, resourcesPath: projectRoot, userDataPath: dirname(file) }
const { client } = openReadyDatabase({ ...folders, installed: false, databaseFileOverride: file })
const services = createShopServices(client, { jobs: new BackgroundJobs() })
const router = new RequestRouter()
router.resolveActorsWith(() => services.access.authorization.getAuthenticatedUser())
registerHandlers(router, shopHandlers(services))

const { request } = testClient(router)
for (;;) {
  const { sale } = await request('sales:complete', JSON.parse(payload))
  writeSync(1, `${sale.invoiceNumber}\n`)
}
