/*
 * Checks which orders the orders page and the kitchen display list, in what order, and where the
 * lines, total and payment of each come from. The tests open kitchen orders, give some of them an
 * inbox row or a sale, and then read the list through its channel. An inbox row or a lookup
 * supplies the online data; without either, the linked sale supplies the lines, and without a sale
 * the order is empty.
 */
import { expect, test } from 'vitest'
import { getDiagnostics, updateRow } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { type InboxFields, insertInboxRow } from '#main/testing/test-inbox.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell } from '#main/testing/test-sale.ts'
import { kitchenOrderAdapter } from './kitchen-adapter.ts'
import { restaurantOrders } from './tables.ts'
import { openTestKitchen, type TestKitchen } from './test-kitchen.ts'

const ONLINE = {
  items: [
    { productName: 'Latte', quantity: 2, manualAddition: 'No sugar' },
    { productName: 'Cake', quantity: 1 },
  ],
  totalCents: 4250,
  orderNotes: { customerNote: 'Nut allergy', customerMessage: null, internalNote: 'A regular' },
}
/**
 * What the list must make of the payload above: 4250 cents become 42.5, and the manual addition
 * becomes a modifier with quantity 1. Lines are counted, not units, so two lattes and a cake give
 * 2.
 */
const AS_ORDERED = {
  lineCount: 2,
  total: 42.5,
  orderNotes: ONLINE.orderNotes,
  lines: [
    { productName: 'Latte', quantity: 2, modifiers: [{ name: 'No sugar', quantity: 1 }] },
    { productName: 'Cake', quantity: 1, modifiers: [] },
  ],
}
const EMPTY = { lineCount: 0, total: 0, lines: [] }

/**
 * The kitchen order has to exist already; the fields replace single columns of its inbox row.
 */
const receive = ({ db }: TestKitchen, orderId: string, fields?: InboxFields) =>
  db.transaction(tx => insertInboxRow(tx, orderId, ONLINE, fields))

test('the open orders are listed oldest first, with their table', async () => {
  const { db, request, order, listOpen } = await openTestKitchen()
  const { id: tableId } = await request('tables:save-table', { code: 'T1' })
  const [ready, pending, oldest] = [
    await order('ready', { tableId }),
    await order(),
    await order('preparing'),
  ]
  // Closed orders without an inbox row wait for no money, so neither may turn up.
  await Promise.all([order('completed'), order('cancelled')])
  // It was created last, so only its opening time can bring it to the front.
  db.transaction(tx => updateRow(tx, restaurantOrders, oldest, { openedAt: '2020-01-01T00:00:00.000Z' }))
  const listed = await listOpen()
  expect(listed).toMatchObject([
    { id: oldest, tableCode: null },
    { id: ready, tableCode: 'T1' },
    { id: pending, ...EMPTY },
  ])
  // The match above ignores surplus keys, so the absence of notes needs a check of its own.
  expect(listed[2]).not.toHaveProperty('orderNotes')
})

// A closed order stays listed while the platform has neither cancelled it nor been paid, and its
// sale is absent or suspended. An open one is listed whatever the rest says. The last row meets
// two conditions at once, being open and unpaid without a sale, and must still appear only once.
test.each([
  ['completed', 'ready', 'unpaid', 'no', 1],
  ['cancelled', 'ready', 'unpaid', 'no', 1],
  ['completed', 'ready', 'unpaid', 'suspended', 1],
  ['completed', 'ready', 'unpaid', 'completed', 0],
  ['completed', 'ready', 'unpaid', 'cancelled', 0],
  ['completed', 'ready', 'paid', 'no', 0],
  ['completed', 'ready', 'paid', 'suspended', 0],
  ['completed', 'cancelled', 'unpaid', 'no', 0],
  ['completed', 'cancelled', 'unpaid', 'suspended', 0],
  ['pending', 'cancelled', 'paid', 'completed', 1],
  ['pending', 'ready', 'unpaid', 'no', 1],
] as const)(
  'an order %s here, %s and %s online, with %s sale, is listed %i times',
  async (status, remoteStatus, paymentStatus, saleStatus, times) => {
    const kitchen = await openTestKitchen()
    const sale = await sell(kitchen, [{ productId: await createProduct(kitchen, { sellingPrice: 5 }) }])
    if (saleStatus !== 'no')
      kitchen.db.transaction(tx => updateRow(tx, sales, sale.id, { status: saleStatus }))
    const saleId = saleStatus === 'no' ? null : sale.id
    receive(kitchen, await kitchen.order(status), { remoteStatus, paymentStatus, saleId })
    expect((await kitchen.listOpen()).map(order => order.status)).toEqual(Array(times).fill(status))
    // An order that waits only for its money belongs on the orders page, not on the kitchen
    // display.
    const isToMake = status === 'pending'
    expect(await kitchen.request('restaurant-orders:list-for-kitchen')).toHaveLength(isToMake ? 1 : 0)
  },
)

test('of very many, all that the kitchen makes are listed, then the newest that were handed over unpaid', async () => {
  const kitchen = await openTestKitchen()
  const ids = Array.from({ length: 600 }, (_, place) => `unpaid-${place}`)
  kitchen.db.transaction(tx => {
    for (const id of ids) {
      kitchenOrderAdapter.createOrder(tx, { id, orderType: 'dine-in', status: 'completed' })
      insertInboxRow(tx, id, ONLINE)
    }
  })
  const open = await kitchen.order()
  // There are 601 candidates for 500 places. The open order takes the first, though it was created
  // last, and 499 are left for the newest of the unpaid: unpaid-101 to unpaid-599, shown oldest
  // first.
  expect((await kitchen.listOpen()).map(({ id }) => id)).toEqual([open, ...ids.slice(-499)])
})

test('an online order shows its own items and notes, sold or not; one that was made here shows its sale’s lines', async () => {
  const kitchen = await openTestKitchen()
  const { request, listOpen } = kitchen
  const [online, madeHere] = [await kitchen.order(), await kitchen.order()]
  receive(kitchen, online)
  // No sale has this id, so the join finds none and the order is still due, with the total of its
  // payload.
  await request('restaurant-orders:link-sale', { orderId: online, saleId: 'missing' })
  expect(await listOpen()).toMatchObject([
    { ...AS_ORDERED, payment: 'due' },
    { ...EMPTY, payment: 'due' },
  ])

  const tea = await createProduct(kitchen, { nameAr: 'شاي', sellingPrice: 5 })
  const group = await request('modifiers:save-group', {
    name: 'Extras',
    options: [{ name: 'Mint', nameAr: 'نعناع', price: 1 }],
  })
  await request('modifiers:set-product-groups', { productId: tea, groupIds: [group.id] })
  const modifiers = group.options.map(({ id }) => ({ optionId: id, quantity: 2 }))
  const cart = [{ productId: tea, quantity: 3, modifiers, manualAddition: 'Very hot' }, { productId: tea }]
  // Each of the three teas costs 5 and two mints at 1, so 3 × 7 + 5 = 26 pays for the cart in
  // full.
  const sale = await sell(kitchen, cart, { payments: [{ method: 'card', amount: 26 }] })
  await request('restaurant-orders:link-sale', { orderId: madeHere, saleId: sale.id })
  const chosen = [
    { name: 'Mint', nameAr: 'نعناع', quantity: 2 },
    { name: 'Very hot', quantity: 1 },
  ]
  const lines = [
    { productName: 'Tea', productNameAr: 'شاي', quantity: 3, modifiers: chosen },
    { productName: 'Tea', quantity: 1, modifiers: [] },
  ]
  expect(await listOpen()).toMatchObject([AS_ORDERED, { lineCount: 2, total: 26, lines, payment: 'paid' }])

  await request('restaurant-orders:link-sale', { orderId: madeHere, saleId: 'gone' })
  // The sale holds only teas, yet the online order keeps its latte and cake; just the total and
  // the payment come from the sale.
  await request('restaurant-orders:link-sale', { orderId: online, saleId: sale.id })
  expect(await listOpen()).toMatchObject([{ ...AS_ORDERED, total: 26, payment: 'paid' }, EMPTY])
})

test('an order without an inbox row is looked up, and a lookup that fails costs only that order', async () => {
  const known = new Map<string, () => typeof ONLINE>()
  const kitchen = await openTestKitchen({ onlineOrderLookup: id => known.get(id)?.() })
  known.set(await kitchen.order(), () => ONLINE)
  known.set(await kitchen.order(), () => {
    throw new Error('The store is unreadable')
  })
  await kitchen.order()
  const withRow = await kitchen.order()
  receive(kitchen, withRow)
  // The lookup is asked only when there is no row, so this total of 1 cent must not show.
  known.set(withRow, () => ({ ...ONLINE, totalCents: 1 }))
  expect(await kitchen.listOpen()).toMatchObject([AS_ORDERED, EMPTY, EMPTY, AS_ORDERED])
})

// In turn: no JSON at all, JSON without an object, an object without items, and a quantity that is
// no whole number.
test.each([
  'Nut allergy',
  'null',
  '{}',
  JSON.stringify({ ...ONLINE, items: [{ productName: 'Nut allergy', quantity: 1.5 }] }),
])('an unreadable payload costs one order its online data, and is logged once: %s', async payloadJson => {
  const kitchen = await openTestKitchen()
  const broken = await kitchen.order()
  receive(kitchen, broken, { payloadJson })
  receive(kitchen, await kitchen.order())
  // The second poll fails on the same order again, which shows that its failure is logged only
  // once.
  for (const _poll of [1, 2]) expect(await kitchen.listOpen()).toMatchObject([EMPTY, AS_ORDERED])
  expect(getDiagnostics().filter(({ message }) => message.includes(broken))).toHaveLength(1)
  expect(JSON.stringify(getDiagnostics())).not.toContain('Nut allergy')
})
