// Run by killed-restore.test.ts, which kills this process while it sells, backs up and restores.

import { writeSync } from 'node:fs'
import { flushCompileCache } from 'node:module'
import { setImmediate } from 'node:timers/promises'
import { sell } from '#main/testing/test-sale.ts'
import { openBackedUpShop } from './test-backed-up-shop.ts'

flushCompileCache() // Node would write it at the exit, which a killed process never reaches

const [folder = '', productId = ''] = process.argv.slice(2)
const answer = (text: string) => writeSync(1, `${text}\n`)
for (;;) {
  const shop = await openBackedUpShop(folder)
  answer('open')
  const { id: backupId } = await shop.request('backup:create')
  answer(`backup ${backupId}`)
  for (let sale = 0; sale < 5; sale++) {
    answer(`number ${(await sell(shop, [{ productId }])).invoiceNumber}`)
    await setImmediate()
  }
  await shop.request('backup:restore', { backupId, confirmationPhrase: 'RESTORE' })
  answer('restored')
  await shop.close()
}
