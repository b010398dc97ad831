import { expect, onTestFinished, test } from 'vitest'
import { fromCents } from '#common/decimal.ts'
import { sales } from '#main/sales/tables.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { pick, randomNumbers } from '#main/testing/random-numbers.ts'
import { startShift } from '#main/testing/test-sale.ts'
import { openTestCafe } from '../test-cafe.ts'

const dish = (price: number) => ({ product_name: `Dish ${price}`, quantity: 1, total_price: price })

// a walk that fails shows its seed: put it here to repeat it
const seed = 1 + Math.trunc(Math.random() * 2 ** 30)

test(`whatever customers do in an outage, each hand-over is sold once for what its card asked, and the drawer agrees (seed ${seed})`, async () => {
  await using platform = await startTestPlatform({ durable: true })
  const random = randomNumbers(seed)
  let cafe = await openTestCafe(platform)
  onTestFinished(() => cafe.jobs.stop())
  let shiftId = await startShift(cafe)
  let drawer = 0
  /** By the order's number, what each card asked for. */
  const taken = new Map<number, number>()
  /** Those in the drawer that is open. */
  const uncounted = new Set<number>()

  const ordered = () => {
    const items = Array.from({ length: 1 + random(3) }, () => dish(1 + random(50)))
    return { items, total_amount: items.reduce((sum, item) => sum + item.total_price, 0) }
  }
  const NEWS = [
    () => ({ status: 'cancelled' }),
    () => ({ payment_status: 'paid', payment_method: 'card' }),
    ordered,
    ordered,
  ]
  async function handOver(): Promise<void> {
    const due = (await cafe.open()).filter(({ payment, status }) => payment === 'due' && status === 'pending')
    if (due.length === 0) return
    const { id, total, destination } = pick(random, due)
    const number = Number(destination?.orderNumber)
    await cafe.move(id, 'preparing', 'ready', 'completed')
    taken.set(number, total)
    uncounted.add(number)
    drawer += total
  }
  async function takeBack(): Promise<void> {
    const order = (await cafe.open()).find(({ payment }) => payment === 'taken in cash')
    const number = Number(order?.destination?.orderNumber)
    if (!order || !uncounted.has(number)) return
    await cafe.request('online-orders:paid-elsewhere', order.id)
    drawer -= order.total
    taken.delete(number)
  }
  async function count(): Promise<void> {
    const { difference } = await cafe.request('shifts:end', { shiftId, actualCash: drawer })
    expect(difference).toBe(0)
    shiftId = await startShift(cafe, drawer)
    uncounted.clear()
  }
  async function restart(): Promise<void> {
    await cafe.jobs.stop()
    const { db, userDataFolder } = cafe
    cafe = await openTestCafe(platform, { db, userDataFolder })
  }

  for (let outage = 0; outage < 8; outage++) {
    for (let i = 0; i < 6; i++) platform.place(ordered())
    await cafe.sync()
    platform.misbehave({ kind: 'hang-up' }, { times: 1e9 })
    for (let step = 0; step < 15; step++) {
      const act = random(10)
      if (act < 5) platform.change(String(pick(random, platform.orders).id), pick(random, NEWS)())
      else await pick(random, [handOver, handOver, handOver, takeBack, pick(random, [count, restart])])()
    }
    platform.behave()
    for (let i = 0; i < 8; i++) await cafe.sync()
  }
  await count()
  const inCash = await Promise.all(
    cafe.db
      .select()
      .from(sales)
      .all()
      .map(async ({ id, platformOrderId, totalCents }) => {
        const [payment, ...others] = (await cafe.request('sales:get', id)).payments
        expect(others).toEqual([])
        const number = Number(platform.order(platformOrderId ?? '').number)
        return payment?.method === 'cash' ? [[number, fromCents(totalCents)] as const] : []
      }),
  )
  expect(taken.size).toBeGreaterThan(5)
  expect(inCash.flat().sort(([a], [b]) => a - b)).toEqual([...taken].sort(([a], [b]) => a - b))
})
