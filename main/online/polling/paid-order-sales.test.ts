/*
 * Checks that paid orders whose sale fails again and again take turns, and that the same failure
 * isn't logged at each attempt. The sales service given here throws for every order and notes the
 * order of the attempts.
 */
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { openTestDatabase } from '#main/testing/test-database.ts'
import { OnlineOrdersStore } from '../connection/online-orders-store.ts'
import { testMapping } from '../connection/test-mapping.ts'
import { PaidOrderSales } from './paid-order-sales.ts'

test('orders that can never be sold keep no other waiting', async () => {
  const store = new OnlineOrdersStore(join(temporaryFolder(), 'store.json'))
  const ids = Array.from({ length: 12 }, (_, index) => `order-${index}`)
  for (const onlineOrderId of ids) store.upsertMapping(testMapping({ onlineOrderId, paymentStatus: 'paid' }))
  const tried: string[] = []
  const logged: string[] = []
  const paid = new PaidOrderSales({
    db: openTestDatabase(),
    store,
    log: (_, message) => logged.push(message),
    sales: {
      async completeFromPlatformOrder({ onlineOrderId }) {
        tried.push(onlineOrderId)
        throw new Error('No products.')
      },
    },
  })
  // The checks below need two full rounds, 24 attempts, so six pulls must make at least four each
  // on average.
  for (let pull = 0; pull < 6; pull++) await paid.retryPendingPaidSales()
  // Sorted on both sides, since the sequence within the first round doesn't matter.
  expect(tried.slice(0, 12).sort()).toEqual(ids.toSorted())
  // The second round repeats the first one's sequence, because the order tried longest ago comes
  // first.
  expect(tried.slice(12, 24)).toEqual(tried.slice(0, 12))
  // each of them once
  expect(logged).toHaveLength(12)
  expect(logged[0]).toBe('paid online order could not be recorded as a sale: No products. — will retry')
})
