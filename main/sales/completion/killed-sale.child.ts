// Run by killed-sale.test.ts, which kills this process while it completes the same sale again and again.

import { writeSync } from 'node:fs'
import { openChildShop } from '#main/testing/child-shop.ts'

const [file = '', payload = ''] = process.argv.slice(2)
const { request } = openChildShop(file)
for (;;) {
  const { sale } = await request('sales:complete', JSON.parse(payload))
  writeSync(1, `${sale.invoiceNumber}\n`)
}
