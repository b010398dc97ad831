// Run by killed-answer.test.ts. Ends like a power cut, once the request is committed and before its answer leaves.

import { openChildShop } from '#main/testing/child-shop.ts'
import { findRow } from '../database/index.ts'
import { answeredRequests } from './tables.ts'

const [file = '', request = ''] = process.argv.slice(2)
const { channel, payload, key } = JSON.parse(request)
const { db, router } = openChildShop(file)
const { transaction } = db
db.transaction = work => {
  const result = transaction(work)
  if (findRow(db, answeredRequests, key)) process.kill(process.pid, 'SIGKILL')
  return result
}
await router.request(channel, payload, () => {}, key)
process.exit()
