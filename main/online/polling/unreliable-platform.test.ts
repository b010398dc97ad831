/*
 * Plays 40 rounds of random orders, faults, aborted pulls, restarts and rolled-back store files
 * against a test platform, with the kitchen moving some orders along in between. Then the platform
 * behaves, two quiet passes let everything settle, and the end state is compared on three sides:
 * the kitchen, the sales and the platform. The draws come from one seeded generator, so the order
 * in which they are made is part of the course of events.
 */
import { copyFileSync } from 'node:fs'
import { join } from 'node:path'
import { setImmediate } from 'node:timers/promises'
import { expect, test } from 'vitest'
import type { RestaurantOrderStatus } from '#contract/restaurant.ts'
import { kitchenOrderAdapter } from '#main/restaurant/index.ts'
import { PLATFORM_FAULTS, startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { pick, randomNumbers } from '#main/testing/random-numbers.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { STORE_FILE } from '../connection/online-orders-store.ts'
import { toOnlineStatus } from '../order/order-status.ts'
import { openTestPolling } from './test-polling.ts'

/**
 * A status without an entry has no next step, which is how an order comes to rest.
 */
const NEXT: Partial<Record<RestaurantOrderStatus, RestaurantOrderStatus>> = {
  pending: 'preparing',
  preparing: 'ready',
  ready: 'completed',
}

// SEED=7 npx vitest run unreliable-platform plays another course of events
test('whatever is lost or repeated, each order is cooked once, sold once if paid, and followed to its end', async () => {
  const random = randomNumbers(Number(process.env.SEED ?? 20))
  const oneIn = (number: number) => random(number) === 0
  using clock = testClock()
  await using platform = await startTestPlatform()
  let shop = await openTestPolling(platform)
  const file = join(shop.userDataFolder, STORE_FILE)
  const earlierFile = `${file}.earlier`
  copyFileSync(file, earlierFile)

  for (let round = 0; round < 40; round++) {
    for (let i = random(8); i > 0; i--) platform.place({ payment_status: pick(random, ['paid', 'unpaid']) })
    // An order without items can't be cooked; the checks at the end leave such orders out of what
    // they expect.
    platform.place({ items: [] })
    platform.change(String(pick(random, platform.orders).id), { payment_status: 'paid' })
    if (oneIn(2)) platform.misbehave(pick(random, PLATFORM_FAULTS), { on: pick(random, ['GET', 'PATCH']) })

    const stop = new AbortController()
    const pull = shop.polling.pull(stop.signal).catch(() => {})
    // Lets the pull run for a random number of event loop turns, so an abort hits it at a
    // different point each time.
    for (let i = random(40); i > 0; i--) await setImmediate()
    if (oneIn(4)) stop.abort()
    await pull
    for (const { onlineOrderId, kitchenOrderId } of shop.store.listMappings().slice(0, 5)) {
      // An order that the kitchen doesn't have counts as completed, so no move is tried.
      const next = NEXT[kitchenOrderAdapter.getStatus(shop.db, kitchenOrderId) ?? 'completed']
      if (next && oneIn(2)) await shop.move(onlineOrderId, next)
    }
    await shop.polling.flushPushes()

    if (oneIn(5)) copyFileSync(file, earlierFile)
    if (oneIn(5)) {
      // Only the store file goes back to its earlier copy, so the reopened shop may find orders in
      // the kitchen that its records don't know yet.
      if (oneIn(2)) copyFileSync(earlierFile, file)
      shop = await shop.reopen()
    }
    await clock.advance(1000)
  }

  platform.behave()
  for (let i = 0; i < 2; i++) {
    await shop.pull()
    await shop.polling.flushPushes()
    await clock.advance(60_000)
  }
  const good = platform.orders.filter(({ items }) => Array.isArray(items) && items.length > 0)
  const paid = good.filter(order => order.payment_status === 'paid')
  // The exact number catches both a lost order and one cooked twice.
  expect(shop.kitchen()).toHaveLength(good.length)
  // Sorted lists rather than sets, so an order that was sold twice makes the comparison fail.
  expect(
    shop
      .sold()
      .map(([id]) => id)
      .sort(),
  ).toEqual(paid.map(({ id }) => id).sort())
  const records = shop.store.listMappings()
  expect(records.map(({ onlineOrderId }) => platform.order(onlineOrderId).status)).toEqual(
    records.map(({ posStatus }) => toOnlineStatus(posStatus)),
  )
})
