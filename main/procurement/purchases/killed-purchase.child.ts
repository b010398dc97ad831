// Run by killed-purchase.test.ts, which kills this process while it sends one purchase after the other.

import { writeSync } from 'node:fs'
import { openChildShop } from '#main/testing/child-shop.ts'
import { scriptedLedger } from '../test-ledger.ts'

const [file = '', payload = '', firstUnanswered = '', death = ''] = process.argv.slice(2)
// the posting is the last step of a purchase's transaction
const dying = scriptedLedger({
  postProcurementTx: tx => tx.afterCommit(() => process.kill(process.pid, 'SIGKILL')),
})
const { request } = openChildShop(file, death === 'after-commit' ? { ledger: dying } : {})
for (let count = Number(firstUnanswered); ; count++) {
  const requestKey = `00000000-0000-4000-8000-${String(count).padStart(12, '0')}`
  const { purchase } = await request('purchases:complete', { ...JSON.parse(payload), requestKey })
  writeSync(1, `${purchase.id}\n`)
}
