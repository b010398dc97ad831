// Run by killed-signing.test.ts, which kills this process while it sells, signs, sends and catches up.

import { writeSync } from 'node:fs'
import { dirname } from 'node:path'
import { setImmediate } from 'node:timers/promises'
import { openChildShop } from '#main/testing/child-shop.ts'
import { testClock } from '#main/testing/test-clock.ts'

const [file = '', baseUrl = '', startAt = '', payload = ''] = process.argv.slice(2)
testClock(startAt)

const { request } = openChildShop(file, { userDataFolder: dirname(file), zatcaGateway: { baseUrl } })
for (let sold = 0; ; sold++) {
  // the first waits for its clearance, so the kill comes when signing and sending are at their usual pace
  const kindOverride = sold % 5 === 0 ? 'standard' : 'simplified'
  const { sale } = await request('sales:complete', { ...JSON.parse(payload), kindOverride })
  writeSync(1, `${sale.invoiceNumber}\n`)
  if (sold === 1) void request('zatca:retry-now')
  await setImmediate()
}
