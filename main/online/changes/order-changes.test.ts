import { expect, test } from 'vitest'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { openTestDelivery } from '../delivery/test-delivery.ts'
import { openTestCafe } from '../test-cafe.ts'

const TEA = { product_name: 'Tea', quantity: 1, total_price: 5 }
const CAKE = { product_name: 'Cake', quantity: 1, total_price: 12 }
const PAID = { payment_status: 'paid', payment_method: 'card' }
const SERVED = ['preparing', 'ready', 'completed'] as const

test.each([true, false])(
  'further changes add up, and what was seen is settled, not what came later',
  async durable => {
    await using platform = await startTestPlatform({ durable })
    const { request, sync, open } = await openTestCafe(platform)
    const id = platform.place({ ...PAID, items: [TEA] })
    const orderIs = async (...items: object[]) => {
      platform.change(id, { items })
      await sync()
      return (await open())[0]?.unsettled
    }
    await sync()
    await sync()
    expect(await orderIs(TEA)).toBeUndefined()
    const first = await orderIs(TEA, CAKE)
    const second = await orderIs({ ...TEA, manual_addition: 'Hot' }, CAKE)
    expect(second).toMatchObject({
      items: [
        { productName: 'Cake', quantity: 1, amountCents: 1200 },
        { productName: 'Tea', manualAddition: 'Hot', quantity: 1, amountCents: 500 },
        { productName: 'Tea', quantity: -1, amountCents: -500 },
      ],
      amountCents: 1200,
    })
    await expect(request('online-orders:settle', first?.id)).rejects.toMatchObject({
      code: 'VALIDATION_FAILED',
    })
    await request('online-orders:settle', second?.id)
    expect(await orderIs(CAKE)).toMatchObject({
      items: [{ manualAddition: 'Hot', quantity: -1 }],
      amountCents: -500,
    })
    // the customer has it as it was after all
    expect(await orderIs({ ...TEA, manual_addition: 'Hot' }, CAKE)).toBeUndefined()
  },
)

test('notes, status and payment are no change; nor is anything before the kitchen has begun', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const { request, sync, open } = await openTestCafe(platform)
  const id = platform.place({ orderType: 'dine-in', items: [TEA] })
  await sync()
  for (const news of [{ items: [TEA, CAKE] }, PAID, { notes: 'Hot' }, { status: 'preparing' }]) {
    platform.change(id, news)
    await sync()
  }
  const lines = [TEA, CAKE].map(({ product_name }) => ({
    productName: product_name,
    quantity: 1,
    modifiers: [],
  }))
  const [order] = await open()
  expect(order).toMatchObject({ status: 'preparing', payment: 'paid' })
  expect([order?.lines, order?.unsettled]).toEqual([lines, undefined])
  expect(await request('online-orders:status')).toMatchObject({ failures: [] })
})

test('a table that orders more before it pays gets it cooked, and pays for all of it', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const { sync, open, move } = await openTestCafe(platform)
  const id = platform.place({ orderType: 'dine-in', items: [TEA] })
  await sync()
  await move((await open())[0]?.id ?? '', ...SERVED)
  platform.change(id, { items: [TEA, CAKE], total_amount: 17 })
  await sync()
  const [order] = await open()
  expect(order).toMatchObject({
    status: 'pending',
    payment: 'due',
    total: 17,
    backSince: expect.any(String),
    lines: [
      { productName: 'Tea', mark: 'made' },
      { productName: 'Cake', mark: 'added' },
    ],
  })
  expect(order).not.toHaveProperty('unsettled')
})

test('a device that was registered anew brings no old order back to the kitchen', async () => {
  await using platform = await startTestPlatform({ durable: true })
  using shop = await openTestDelivery(platform)
  const id = platform.place({ ...PAID, items: [TEA], updated_at: '2027-01-01 10:00:00' })
  platform.change(id, { items: [TEA, CAKE], updated_at: '2027-01-01 10:05:00' })
  platform.change(id, { status: 'completed', updated_at: '2027-01-01 11:00:00' })
  await shop.poll()
  using again = await openTestDelivery(platform, { db: shop.db, device: platform.newDevice() })
  await again.poll()
  expect([await again.kitchen(), again.sync.diagnostics().failures]).toEqual([[], []])
  const items = [{ productName: 'Tea' }, { productName: 'Cake' }]
  expect(again.sync.listOrders()).toMatchObject([{ items, onlineStatus: 'completed' }])
})

test.each([true, false])(
  'the list holds the open orders, however many newer ones there are',
  async durable => {
    await using platform = await startTestPlatform({ durable })
    const { request, sync, open, move } = await openTestCafe(platform)
    const oldest = platform.place({ orderType: 'dine-in' })
    for (let i = 0; i < 230; i++) platform.place({ ...PAID, status: 'preparing' })
    await sync()
    await sync()
    const [first, ...others] = await open()
    for (const { id } of others) await move(id, 'ready', 'completed')
    const listed = await request('online-orders:list')
    expect(listed).toHaveLength(200)
    expect(listed[0]).toMatchObject({ onlineOrderId: oldest, kitchenOrderId: first?.id })
    expect(listed[1]).toMatchObject({ orderNumber: 231 })
  },
)
