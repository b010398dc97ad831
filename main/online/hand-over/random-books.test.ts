/*
 * Fifteen outages with random hand-overs, expenses, counts and answers are played on one till,
 * while the test keeps its own tally of the money in the drawer and the safe. The till is told
 * what a drawer holds only when a shift is counted, and who really paid only through the platform
 * and the staff's answers. When all is settled, counted and reconciled, the journal has to agree
 * with the tally.
 */
import { expect, onTestFinished, test } from 'vitest'
import { sumOf } from '#common/sum-of.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { randomNumbers } from '#main/testing/random-numbers.ts'
import { startShift } from '#main/testing/test-sale.ts'
import { openTestCafe } from '../test-cafe.ts'

const SERVED = ['preparing', 'ready', 'completed'] as const

// a walk that fails shows its seed: put it here to repeat it
const seed = 1 + Math.trunc(Math.random() * 2 ** 30)

test(`whoever had the money of a hand-over, the books have what lies in the drawer and the safe (seed ${seed})`, async () => {
  await using platform = await startTestPlatform({ durable: true })
  const random = randomNumbers(seed)
  const cafe = await openTestCafe(platform)
  onTestFinished(() => cafe.jobs.stop())
  const { request, open, move, sync } = cafe
  await request('accounting:enable', { openingCash: 1000, openingBank: 0 })
  const { id: sessionId } = await request('cash:open', { openingBalance: 0 })
  // Together they are the 1000 that the books open with.
  let [drawer, safe] = [100, 900]
  let shiftId = await startShift(cafe, drawer)

  async function handOver(): Promise<void> {
    const total_amount = 5 + random(40)
    const id = platform.place({ items: [{ product_name: 'Tea', quantity: 1 }], total_amount })
    await sync()
    platform.misbehave({ kind: 'hang-up' }, { times: 1e9 })
    const order = (await open()).find(({ status }) => status === 'pending')
    await move(order?.id ?? '', ...SERVED)
    // In two cases of four the cash lands in this drawer. Otherwise the customer paid online or
    // another till has the order, and the till expects cash that isn't there.
    const payer = random(4)
    if (payer === 0) platform.change(id, { payment_status: 'paid', payment_method: 'card' })
    else if (payer === 1) platform.claim(id, platform.newDevice())
    else drawer += total_amount
  }
  async function spend(): Promise<void> {
    const amount = 1 + random(30)
    await request('cash:transact', { sessionId, kind: 'expense', amount })
    // The request doesn't say where the money came from, so only a later count can show it.
    if (random(2)) drawer -= amount
    else safe -= amount
  }
  async function count(): Promise<void> {
    await request('shifts:end', { shiftId, actualCash: drawer })
    shiftId = await startShift(cafe, drawer)
  }
  async function settle(): Promise<void> {
    for (const { unsettled } of await open()) {
      // Reconciling only now and then lets answers meet differences that are booked already and
      // ones that aren't.
      if (random(2)) await request('accounting:reconcile')
      const answer = unsettled?.paidAgainCents ? 'no-cash-taken' : 'settle'
      if (unsettled) await request(`online-orders:${answer}`, unsettled.id)
    }
  }

  for (let outage = 0; outage < 15; outage++) {
    await handOver()
    if (random(2)) await spend()
    if (random(2)) await count()
    platform.behave()
    for (let i = 0; i < 2; i++) await sync()
    if (random(2)) await settle()
  }
  await settle()
  await count()
  await request('accounting:reconcile')
  const { items, total } = await request('accounting:journal', { pageSize: 100 })
  // The balances are summed from a single page, so that page has to hold the whole journal.
  expect(items).toHaveLength(total)
  const balanceOf = (account: string) => {
    const lines = items.flatMap(entry => entry.lines).filter(line => line.accountNameEn === account)
    return sumOf(lines, line => line.debitCents - line.creditCents) / 100
  }
  // Differences may be booked along the way, but they have to cancel out once each hand-over is
  // explained.
  expect(['Cash on hand', 'Cash over', 'Cash short'].map(balanceOf)).toEqual([drawer + safe, 0, 0])
})
