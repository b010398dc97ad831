/*
 * Runs status pushes against a test platform that can be told to refuse, hang up or alter its
 * answers. Each test polls at least one order, moves it in the kitchen, which queues a push, and
 * then flushes the queue by hand. Where retries matter, a test clock stands in for real time, so a
 * postponed push falls due just when the test advances it.
 */
import { expect, test } from 'vitest'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { kitchenOrderIdOf } from '../order/kitchen-order-id.ts'
import { openTestPolling } from './test-polling.ts'

/**
 * For tests in which the platform has to fail at every push until it is told to behave.
 */
const PATCH = { on: 'PATCH', times: Number.POSITIVE_INFINITY }

async function openWithOrder() {
  const platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  const id = platform.place()
  await shop.pull()
  // Counts the requests that reached the platform, including those it refused or hung up on.
  const pushes = () => platform.requests.filter(({ call }) => call.startsWith('PATCH')).length
  // Lets `await using` close the platform at the end of a test, even when an expectation fails.
  return { platform, shop, id, pushes, [Symbol.asyncDispose]: () => platform[Symbol.asyncDispose]() }
}

test('a push is tried six times, at growing intervals', async () => {
  using clock = testClock()
  await using opened = await openWithOrder()
  const { platform, shop, id, pushes } = opened
  platform.misbehave({ kind: 'answer', status: 500, body: { error: 'BUSY' } }, PATCH)
  await shop.move(id, 'preparing')
  // The waits after the first five failures, in seconds; `tries` counts from 0, so the first flush
  // makes one push.
  for (const [tries, seconds] of [5, 30, 120, 600, 1800].entries()) {
    await shop.polling.flushPushes()
    expect(pushes()).toBe(tries + 1)
    expect(shop.store.telemetry.lastError).toBe(`status push for ${id} will retry: HTTP 500 {"error":"BUSY"}`)
    // One millisecond short of the delay nothing may be sent; the last millisecond makes the push
    // due.
    await clock.advance(seconds * 1000 - 1)
    await shop.polling.flushPushes()
    expect(pushes()).toBe(tries + 1)
    await clock.advance(1)
  }
  // The sixth failure finds no delay left, and since the server did answer, the push is dropped.
  await shop.polling.flushPushes()
  expect(shop.store.allPushes()).toEqual([])
  expect(shop.store.telemetry.lastError).toBe(`status push for ${id} dropped: HTTP 500 {"error":"BUSY"}`)
})

test('a status outlasts any time without a network', async () => {
  using clock = testClock()
  await using opened = await openWithOrder()
  const { platform, shop, id } = opened
  platform.misbehave({ kind: 'hang-up' }, PATCH)
  await shop.move(id, 'preparing')
  // Ten failures are more than the five listed delays. Without an answer the last delay repeats,
  // and 30 minutes is the longest, so the push is due in every round.
  for (let i = 0; i < 10; i++) {
    await shop.polling.flushPushes()
    await clock.advance(1_800_000)
  }
  platform.behave()
  await shop.polling.flushPushes()
  expect(platform.order(id).statuses).toEqual(['preparing'])
})

test('a walk goes on from the last status that the platform took', async () => {
  using clock = testClock()
  await using opened = await openWithOrder()
  const { platform, shop, id, pushes } = opened
  platform.misbehave({ kind: 'hang-up' }, { on: 'PATCH' })
  await shop.move(id, 'preparing')
  await shop.polling.flushPushes()
  await shop.move(id, 'ready')
  await shop.move(id, 'completed')
  // The queue holds one push per order: the newest status replaces the earlier one and starts with
  // no attempts.
  expect(shop.store.allPushes()).toMatchObject([{ status: 'completed', attempts: 0 }])
  // An unaltered answer lets the first step through, so that the hang-up hits the second one.
  platform.misbehave({ kind: 'alter', change: answer => answer }, { on: 'PATCH' })
  platform.misbehave({ kind: 'hang-up' }, { on: 'PATCH' })
  await shop.polling.flushPushes()
  expect(platform.order(id).statuses).toEqual(['preparing'])
  await clock.advance(5000)
  await shop.polling.flushPushes()
  expect(platform.order(id).statuses).toEqual(['preparing', 'ready', 'completed'])
  // One push failed at first, then "preparing" passed and "ready" failed, then "ready" and
  // "completed" passed: 1 + 2 + 2.
  expect(pushes()).toBe(5)
})

test('an order that the kitchen cancels awaits no payment', async () => {
  await using opened = await openWithOrder()
  const { platform, shop, id } = opened
  expect(shop.polling.diagnostics().pendingOrders).toBe(1)
  await shop.move(id, 'cancelled')
  await shop.polling.flushPushes()
  // The accepted status was noted here already, so the pull finds nothing new and skips the order.
  expect(await shop.pull()).toEqual(['SYNCED', 0, 0, 1])
  expect(platform.order(id).status).toBe('cancelled')
  expect(shop.polling.diagnostics().pendingOrders).toBe(0)
  expect(() => shop.checkout(id)).toThrow('This order was cancelled.')
})

test('a status that comes while the earlier one is sent is sent too', async () => {
  await using opened = await openWithOrder()
  const { platform, shop, id } = opened
  platform.misbehave(
    {
      kind: 'alter',
      change(answer) {
        // Runs while the push of "preparing" still awaits its answer. Resolving that push mustn't
        // remove the newer one from the queue, which the same flush then sends.
        shop.polling.noteKitchenStatus(kitchenOrderIdOf(id), 'ready')
        return answer
      },
    },
    { on: 'PATCH' },
  )
  await shop.move(id, 'preparing')
  await shop.polling.flushPushes()
  expect(platform.order(id).statuses).toEqual(['preparing', 'ready'])
})

test('a server that is gone is asked once, and a push that it refuses for good is dropped', async () => {
  using _clock = testClock()
  await using opened = await openWithOrder()
  const { platform, shop, id, pushes } = opened
  const other = platform.place()
  await shop.pull()
  await shop.move(id, 'preparing')
  await shop.move(other, 'preparing')
  platform.misbehave({ kind: 'hang-up' }, { on: 'PATCH' })
  // Without an answer the flush ends after the first order, and the other push stays due.
  await shop.polling.flushPushes()
  expect(pushes()).toBe(1)

  const token = platform.posToken
  // The clock stands still, so the first order is still waiting out its 5 seconds and this answer
  // meets the other order's push.
  platform.misbehave({ kind: 'answer', status: 404, body: { error: `${token} has no such order` } })
  await shop.polling.flushPushes()
  expect(shop.store.allPushes()).toMatchObject([{ onlineOrderId: id }])
  const { lastError } = shop.store.telemetry
  // The token that the server quoted is replaced before the reason is stored.
  expect(lastError).toBe(`status push for ${other} dropped: HTTP 404 {"error":"… has no such order"}`)
})
