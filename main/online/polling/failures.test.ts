/*
 * Pulls orders from a test platform and checks what becomes of those that can't be sold or read.
 * Such an order appears in the diagnostics with an error code and stays there while its cause
 * lasts. It leaves the list when its sale succeeds, when the platform corrects it or when a week
 * has passed. One test also follows item texts of awkward shape through the record into the sale.
 */
import { expect, test } from 'vitest'
import { ONLINE_PLATFORM_USERNAME } from '#common/online-platform-user.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { openTestPolling } from './test-polling.ts'

const PAID = { payment_status: 'paid' }

test('paid orders are listed while their sales are refused, and sold once the cause is gone', async () => {
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  // Sold before the user is disabled, which is why three sales are expected at the end although
  // only two orders are listed.
  platform.place(PAID)
  await shop.pull()
  const { items } = await shop.request('users:list', { search: ONLINE_PLATFORM_USERNAME })
  shop.db.execute(`UPDATE "User" SET "isActive" = 0 WHERE "username" = '${ONLINE_PLATFORM_USERNAME}'`)
  const ids = [platform.place(PAID), platform.place(PAID)]
  for (let i = 0; i < 3; i++) await shop.pull()
  const error = 'PLATFORM_USER_DISABLED'
  const restarted = await shop.reopen()
  // Asked of the reopened shop before it pulls, so the list has to come from what was stored. The
  // later order stands first.
  expect(restarted.polling.diagnostics().failures).toEqual(
    ids.toReversed().map(orderId => ({ orderId, error })),
  )
  expect(shop.logged.filter(line => line.startsWith('warn'))).toHaveLength(2) // each of them once

  await restarted.request('users:enable', items[0]?.id ?? '')
  await restarted.pull()
  expect(restarted.polling.diagnostics().failures).toEqual([])
  expect(restarted.sold()).toHaveLength(3)
})

test('orders that can never be sold keep no other waiting', async () => {
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  // While the trigger exists no sale can be inserted, so the good order fails along with the six
  // others: seven failures.
  shop.db.execute(`CREATE TRIGGER "full" BEFORE INSERT ON "Sale" BEGIN SELECT RAISE(ABORT, 'disk full'); END`)
  // These ids keep being refused once the trigger is gone, and they were placed before the good
  // order.
  for (let i = 0; i < 6; i++) platform.place({ ...PAID, id: `a blank ${i}` })
  const good = platform.place(PAID)
  await shop.pull()
  expect(shop.polling.diagnostics().failures).toHaveLength(7)
  shop.db.execute('DROP TRIGGER "full"')
  for (let i = 0; i < 2; i++) await shop.pull()
  expect(shop.sold()).toEqual([[good, 1150]])
  expect(new Set(shop.polling.diagnostics().failures.map(({ error }) => error))).toEqual(
    new Set(['SALE_REFUSED']),
  )
})

test('however an option is written, its order is cooked and sold', async () => {
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  // The second text has 14 × 20 = 280 characters, 279 once its last blank is trimmed. The record
  // keeps it whole.
  const additions = ['no sugar\nno ice', 'extra cheese, '.repeat(20)]
  const items = additions.map(text => ({
    product_name: 'Tea',
    quantity: 1,
    total_price: 5,
    manual_addition: text,
  }))
  const id = platform.place({ ...PAID, items })
  expect(await shop.pull()).toEqual(['SYNCED', 1, 0, 0])
  const [record] = shop.polling.listOrders()
  expect(record?.items.map(item => item.manualAddition)).toEqual(['no sugar، no ice', additions[1]?.trim()])
  const { lines } = await shop.request('sales:get', record?.saleId)
  const sold = lines.flatMap(({ modifiers }) => modifiers.map(({ name }) => name)).sort()
  // A sold name is cut to 160 characters: 14 for the first words, 145 more and the ellipsis.
  expect(sold).toEqual([expect.stringMatching(/^extra cheese, .{145}…$/), 'no sugar، no ice'])
  expect(shop.sold()).toEqual([[id, 1000]])
})

test('an order that can’t be read is listed until it is corrected, or for a week', async () => {
  using clock = testClock()
  await using platform = await startTestPlatform()
  const shop = await openTestPolling(platform)
  const [corrected, forgotten] = [platform.place({ items: [] }), platform.place({ items: [] })]
  // An unconfirmed order is passed over without being listed, so two failures are expected and not
  // three.
  platform.place({ items: [], awaiting_confirmation: 1 })
  const listed = () => shop.polling.diagnostics().failures
  const error = 'ONLINE_ORDER_VALIDATION'
  for (let i = 0; i < 2; i++) await shop.pull()
  expect(listed()).toHaveLength(2)
  expect(listed()).toContainEqual({ orderId: corrected, error })

  await clock.advance(60_000)
  platform.change(corrected, { items: [{ quantity: 1 }] })
  await shop.pull()
  expect(listed()).toEqual([{ orderId: forgotten, error }])
  // Together with the minute above, this puts the cutoff a minute after the order was listed.
  await clock.advance(7 * 24 * 3_600_000)
  await shop.pull()
  expect(listed()).toEqual([])
})
