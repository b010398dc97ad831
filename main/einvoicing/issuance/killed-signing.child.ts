// Run by killed-signing.test.ts, which kills this process while it sells, signs, sends and catches up.

import { writeSync } from 'node:fs'
import { flushCompileCache } from 'node:module'
import { dirname } from 'node:path'
import { setImmediate } from 'node:timers/promises'
import { createShopServices, shopHandlers } from '#main/assembly/index.ts'
import { BackgroundJobs, openReadyDatabase, RequestRouter, registerHandlers } from '#main/runtime/index.ts'
import { testClient } from '#main/testing/test-client.ts'
import { testClock } from '#main/testing/test-clock.ts'

flushCompileCache() // Node would write it at the exit, which a killed process never reaches

const [file = '', baseUrl = '', startAt = '', payload = ''] = process.argv.slice(2)
testClock(startAt)
// the library's trace lines
console.error = () => {}

const projectRoot = `${import.meta.dirname}/../../..`
const userDataFolder = dirname(file)
const folders = { projectRoot, resourcesPath: projectRoot, userDataPath: userDataFolder }
const { client } = openReadyDatabase({ ...folders, installed: false, databaseFileOverride: file })
const services = createShopServices(client, {
  jobs: new BackgroundJobs(),
  userDataFolder,
  zatcaGateway: { baseUrl },
})
const router = new RequestRouter()
router.resolveActorsWith(() => services.access.authorization.getAuthenticatedUser())
registerHandlers(router, shopHandlers(services))

const { request } = testClient(router)
for (let sold = 0; ; sold++) {
  // the first waits for its clearance, so the kill comes when signing and sending are at their usual pace
  const kindOverride = sold % 5 === 0 ? 'standard' : 'simplified'
  const { sale } = await request('sales:complete', { ...JSON.parse(payload), kindOverride })
  writeSync(1, `${sale.invoiceNumber}\n`)
  if (sold === 1) void request('zatca:retry-now')
  await setImmediate()
}
