/*
 * Plays forty rounds of new and changed orders against two tills while the platform fails at
 * random and polls are cut off midway. Then the platform behaves again, both tills catch up, and
 * their kitchens, sales and invoices are compared with the platform's orders.
 */
import { setImmediate } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { restaurantOrders } from '#main/restaurant/tables.ts'
import { countRows } from '#main/runtime/index.ts'
import { PLATFORM_FAULTS, startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { pick, randomNumbers } from '#main/testing/random-numbers.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { openTestDelivery } from './test-delivery.ts'

const CALLS = ['/events', '/ack', '/claims', '/push', '/session', '']

// SEED=7 npx vitest run unreliable-platform plays another course of events
test('whatever is lost or repeated, both tills cook each order once, and one of them sells it', async () => {
  // All choices come from this one generator, so an added or moved draw changes everything after
  // it, even with the same seed.
  const random = randomNumbers(Number(process.env.SEED ?? 20))
  const oneIn = (number: number) => random(number) === 0
  using clock = testClock()
  await using platform = await startTestPlatform({ durable: true })
  const tills = [
    await openTestDelivery(platform),
    await openTestDelivery(platform, { device: platform.newDevice() }),
  ]

  for (let round = 0; round < 40; round++) {
    for (let i = 1 + random(7); i > 0; i--)
      platform.place({ orderType: pick(random, ['dine-in', 'voice']), ...(oneIn(9) && { items: [] }) })
    for (let i = random(8); i > 0; i--)
      platform.change(
        String(pick(random, platform.orders).id),
        pick(random, [
          { payment_status: 'paid', payment_method: 'card' },
          { status: 'completed' },
          { status: 'ready' },
        ]),
      )
    if (oneIn(2))
      platform.misbehave(pick(random, PLATFORM_FAULTS), { on: pick(random, CALLS), times: 1 + random(3) })
    await Promise.all(
      tills.map(async till => {
        const end = new AbortController()
        const pass = till.sync.poll({ signal: end.signal }).catch(() => {})
        if (oneIn(4)) {
          // The count is drawn before the first await, so the tills draw in a fixed order. Waiting
          // a varying number of event loop turns lets the abort hit the poll at different steps.
          for (let i = random(60); i > 0; i--) await setImmediate()
          end.abort()
        }
        await pass
      }),
    )
    await clock.advance(5000)
  }
  platform.behave()
  await clock.advance(120_000) // reports that were cut off are left alone for two minutes
  for (let i = 0; i < 40; i++) for (const till of tills) await till.poll(true)
  // Orders placed without items are never expected in a kitchen.
  const good = platform.orders.filter(({ items }) => Array.isArray(items) && items.length > 0)
  const paid = good.filter(order => order.payment_status === 'paid')
  for (const { db, sync } of tills) {
    expect(countRows(db, restaurantOrders)).toBe(good.length)
    expect(sync.status()).toMatchObject({ connection: 'connected', pendingPushes: 0 })
  }
  // Both tills' sales are put in one list with duplicates kept, so an order sold by both fails
  // here.
  expect(tills.flatMap(till => till.sold().map(([id]) => id)).sort()).toEqual(paid.map(({ id }) => id).sort())
  // The set must be exactly 1: a paid order with no invoice or two fails, and so does a run
  // without paid orders.
  expect(new Set(paid.map(({ invoices }) => invoices.length))).toEqual(new Set([1]))
})
