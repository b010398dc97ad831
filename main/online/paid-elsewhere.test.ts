import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { auditLogs } from '#main/access/tables.ts'
import { countRows } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { openTestCafe } from './test-cafe.ts'

const TABLE = { orderType: 'dine-in', table_name: 'T1' }
const PAID = { payment_status: 'paid', payment_method: 'card' }
const SERVED = ['preparing', 'ready', 'completed'] as const

/** A table has ordered, and is served. */
async function openServed(durable: boolean) {
  const platform = await startTestPlatform({ durable })
  const cafe = await openTestCafe(platform)
  const id = platform.place(TABLE)
  await cafe.sync()
  const [order] = await cafe.open()
  const kitchenOrderId = order?.id ?? ''
  const settle = () => cafe.request('online-orders:paid-elsewhere', kitchenOrderId)
  await expect(settle()).rejects.toThrow("This order hasn't been handed over yet.")
  await cafe.move(kitchenOrderId, ...SERVED)
  const pending = async () => (await cafe.request('online-orders:status')).pendingOrders
  return { ...cafe, platform, id, kitchenOrderId, settle, pending }
}

test.each([{ durable: true }, { durable: false }])(
  'an order that was paid elsewhere leaves the list and is never invoiced: %o',
  async ({ durable }) => {
    const { platform, id, db, request, kitchenOrderId, settle, pending, ...cafe } = await openServed(durable)
    await using _ = platform
    expect([(await cafe.open()).length, await pending()]).toEqual([1, 1])
    for (let i = 0; i < 2; i++) await settle()
    expect([await cafe.open(), await pending()]).toEqual([[], 0])
    expect(await request('online-orders:list')).toMatchObject([{ payment: 'paid' }])
    await expect(request('online-orders:checkout', kitchenOrderId)).rejects.toThrow(
      'This order is already paid.',
    )
    const audits = db.select().from(auditLogs).all()
    expect(audits.filter(({ action }) => action === 'online-order.paid-elsewhere')).toHaveLength(1)

    platform.change(id, PAID)
    for (let i = 0; i < 2; i++) await cafe.sync()
    expect([countRows(db, sales), await cafe.open()]).toEqual([0, []])
  },
)

test('its ticket ends, unless a register has that open', async () => {
  const { platform, request, kitchenOrderId, settle, ...cafe } = await openServed(false)
  await using _ = platform
  const { saleId } = await request('online-orders:checkout', kitchenOrderId)
  const register = randomUUID()
  await request('sales:hold-ticket', { register, saleId })
  await expect(settle()).rejects.toThrow('This order is open at a register.')
  await request('sales:hold-ticket', { register, saleId: null })
  await settle()
  expect(await request('sales:get', saleId)).toMatchObject({ status: 'cancelled' })
  expect(await cafe.open()).toEqual([])
})

test('if the customer orders more, the order is back and due', async () => {
  const { platform, id, settle, ...cafe } = await openServed(false)
  await using _ = platform
  await settle()
  const tea = { product_name: 'Tea', quantity: 1, total_price: 5 }
  platform.change(id, { items: [...(platform.order(id).items as object[]), tea], total_amount: 16.5 })
  await cafe.sync()
  expect(await cafe.open()).toMatchObject([{ status: 'pending', payment: 'due', total: 16.5 }])
})
