// Run by killed-answer.test.ts. Ends like a power cut, once a request is committed and before its answer leaves.

import { writeSync } from 'node:fs'
import { openChildShop } from '#main/testing/child-shop.ts'
import { findRow } from '../database/index.ts'
import { answeredRequests } from './tables.ts'

const [file = '', requests = ''] = process.argv.slice(2)
const { db, router } = openChildShop(file)
const { transaction } = db
for (const { channel, payload, key } of JSON.parse(requests)) {
  const isNew = !findRow(db, answeredRequests, key)
  db.transaction = work => {
    const result = transaction(work)
    if (isNew && findRow(db, answeredRequests, key)) process.kill(process.pid, 'SIGKILL')
    return result
  }
  const answer = await router.request(channel, payload, () => {}, key)
  writeSync(1, `${JSON.stringify(answer)}\n`)
}
process.exit()
