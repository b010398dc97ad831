/*
 * Checks the counting in steps against records placed at the edges of a step.
 */
import { expect, test } from 'vitest'
import { insertDevice } from '#main/testing/test-e-invoice.ts'
import { minute, openShopOfRecords } from '../monitor/test-records.ts'
import { invoiceStats } from './invoice-stats.ts'

test("counts a device's own records, also where a step ends and after a gap in the counter", async () => {
  const { db, addRecord } = await openShopOfRecords()
  const deviceId = insertDevice(db)
  // The steps begin at 1, 10,001 and 900,000: the first ends with 10,000, both records with 10,001
  // fall into the second, and the search from 20,001 jumps over the gap.
  for (const [index, icv] of [1, 10_000, 10_001, 10_001, 900_000].entries()) {
    const status = index === 2 ? 'failed' : 'submitted'
    addRecord(`OWN-${index}`, { deviceId, icv, status, createdAt: minute(index) })
    addRecord(`OTHER-${index}`, { icv, status: 'submitted' })
  }
  expect(await invoiceStats(db, deviceId)).toEqual({ totalInvoices: 5, pending: 4, lastInvoiceAt: minute(4) })
})
