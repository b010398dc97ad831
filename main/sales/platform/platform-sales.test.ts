/*
 * Follows platform orders through recording, opening as a ticket, collecting at the register,
 * settling on delivery and cancelling, and checks that each way ends in a single sale. Every test
 * has a shop of its own. Its open returns a ticket's id at once, while record and settle resolve
 * to the sale's id and whether this call created it. Side effects are read from the links, the
 * announcements, the stock and the audit log.
 */
import { expect, test } from 'vitest'
import { ONLINE_PLATFORM_USERNAME } from '#common/online-platform-user.ts'
import { UNMATCHED_ITEMS_NAME, UNMATCHED_ITEMS_SKU } from '#common/unmatched-items.ts'
import { balanceOf } from '#main/catalog/index.ts'
import { countRows } from '#main/runtime/index.ts'
import { allRows } from '#main/testing/all-rows.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { returnGoods, sell, startShift } from '#main/testing/test-sale.ts'
import { sales } from '../tables.ts'
import { lastAudit } from '../test-register.ts'
import { item, KITCHEN_ORDER, openPlatformShop, orderOf } from './test-platform-order.ts'

/**
 * Part of the message that refuses to collect money for a ticket whose order has meanwhile been
 * reported as paid.
 */
const MUST_BE_REVIEWED = 'يجب مراجعة حالة الطلب'

test('a paid order becomes one sale at the platform’s prices, whoever asks and however often', async () => {
  const shop = await openPlatformShop()
  const order = orderOf(item('Tea', 1000, { quantity: 3 }), item('Wrap', 150, { manualAddition: 'No salt' }))
  // The first two calls overlap, so the second joins the completion of the first. The third comes
  // later and finds the stored sale. Neither of these may report a sale as created.
  const [first, ...others] = [
    ...(await Promise.all([shop.record(order), shop.record(order)])),
    await shop.record(order),
  ]
  const { saleId } = first
  expect([first, ...others]).toEqual([true, false, false].map(created => ({ saleId, created })))

  // What the three lines have in common. Three teas for 10.00 become 2 at 3.33 and 1 at 3.34, and
  // VAT is taken out of each line: 0.87 + 0.44 + 0.20 = 1.51.
  const line = { taxCategory: 'S', taxRate: 15, discount: 0 }
  const sale = await shop.request('sales:get', saleId)
  expect(sale).toMatchObject({
    status: 'completed',
    invoiceNumber: 'INV-000001',
    invoiceKind: 'simplified',
    saleType: 'cash',
    total: 11.5,
    tax: 1.51,
    change: 0,
    cashier: { displayName: 'مبيعات المنصة (أونلاين)' },
    notes: 'طلب طاولة T4 #7 - تسجيل تلقائي من المنصة online-order:order-1',
    lines: [
      { ...line, productName: 'Tea', quantity: 2, unitPrice: 3.33, tax: 0.87 },
      { ...line, productName: 'Tea', quantity: 1, unitPrice: 3.34, tax: 0.44 },
      {
        ...line,
        productName: 'Wrap',
        productSku: UNMATCHED_ITEMS_SKU,
        unitPrice: 1.5,
        modifiers: [{ name: 'No salt', unitPrice: 0 }],
      },
    ],
    payments: [{ method: 'card', amount: 11.5, reference: 'online-order:order-1' }],
  })
  expect(countRows(shop.db, sales)).toBe(1)
  // Both tea lines count, so 10 become 7. The product for unmatched items has no stock to begin
  // with and goes below zero instead of blocking the sale.
  expect([shop.tea, sale.lines[2]?.productId ?? ''].map(id => balanceOf(shop.db, id))).toEqual([7, -1])
  // Three calls, but the order is handed over and announced once.
  expect([shop.handedOver, shop.announced()]).toEqual([[saleId], [saleId]])
  expect(lastAudit(shop.db, 1)).toMatchObject([
    {
      action: 'sale.platform-order',
      entityId: saleId,
      newValue: {
        onlineOrderId: 'order-1',
        orderNumber: 7,
        kind: 'dine-in',
        table: 'T4',
        kitchenOrderId: KITCHEN_ORDER,
        totalCents: 1150,
      },
    },
  ])
})

/**
 * Stands for lines sold as the unmatched product. They are told by their SKU, since their name is
 * the one the customer knows.
 */
const UNMATCHED = 'none'

test('items find their product by its id, then by its name', async () => {
  const shop = await openPlatformShop()
  // The order of these calls matters: where several products match and none is spelled the same,
  // the oldest is taken.
  const add = (name: string, nameAr?: string, fields = {}) => createProduct(shop, { name, nameAr, ...fields })
  await add('Café  Latte', 'قهوة لاتيه')
  await add('Mocha', 'قَهْوَة  لاتيـــه') // the older product has this name
  await add('شَاي\u00a0بالنَّعْنَاع')
  await add('كره')
  await add('كرة')
  // Has its Arabic name only in the description, where it must be found too.
  await add('Bread', undefined, { description: 'AR: خبز' })
  // Supplies and disabled products aren't sold, so even a correct id must not find these two.
  const cups = await add('Cups', 'أكواب', { itemKind: 'supply' })
  const old = await add('Old', 'قديم', { isActive: false })

  // Ordered name, product id and expected product. An unknown id falls back to the name. "كرة"
  // takes the product spelled like that although "كره" is older, but "كُرة" is spelled like
  // neither and gets the older one. "Te" shows that the beginning of a name is not enough.
  const names: [string, string | undefined, string][] = [
    ['Something else', shop.tea, 'Tea'],
    [' TEA ', 'unknown', 'Tea'],
    ['CAFÉ LATTE', undefined, 'Café  Latte'],
    ['قهوة لاتيه', undefined, 'Café  Latte'],
    ['شاي  بالنعنـــاع', undefined, 'شَاي\u00a0بالنَّعْنَاع'],
    ['Cups', cups, UNMATCHED],
    ['قديم', old, UNMATCHED],
    ['Te', undefined, UNMATCHED],
    ['قهوه لاتية', undefined, 'Café  Latte'],
    ['كرة', undefined, 'كرة'],
    ['كُرة', undefined, 'كره'],
    ['خبز', undefined, 'Bread'],
    ['ـ', undefined, UNMATCHED],
  ]
  // Each item costs one cent more than the one before, so the price tells which item a line came
  // from, and sorting by it below restores their order.
  const { saleId } = await shop.record(
    orderOf(...names.map(([name, productId], index) => item(name, 100 + index, { productId }))),
  )
  const { lines } = await shop.request('sales:get', saleId)
  const inOrder = lines.toSorted((a, b) => a.unitPrice - b.unitPrice)
  const found = inOrder.map(line => (line.productSku === UNMATCHED_ITEMS_SKU ? UNMATCHED : line.productName))
  expect(found).toEqual(names.map(([, , name]) => name))
})

test('a cashier opens an order without a shift, and collects it at the platform’s prices alone', async () => {
  const shop = await openPlatformShop()
  const sami = await shop.signIn('sami')
  const order = orderOf(item('Tea', 1000, { quantity: 3 }), item('Soup', 700))
  const saleId = shop.open(order, sami)
  // Other items and another cashier don't change the ticket: its total below is still 10.00 +
  // 7.00.
  expect(shop.open(orderOf(item('Bread', 100)), shop.owner)).toBe(saleId)
  expect(shop.links()).toEqual({ kitchen: saleId, inbox: saleId, state: 'LINKED' })
  const ticket = await shop.request('sales:get', saleId)
  expect(ticket).toMatchObject({
    status: 'suspended',
    invoiceNumber: null,
    total: 17,
    cashier: { id: sami.id },
    payments: [],
    suspendedLabel: 'طلب أونلاين #7',
    notes: 'online-order:order-1',
  })
  // An open ticket takes nothing out of the stock yet.
  expect(balanceOf(shop.db, shop.tea)).toBe(10)

  await startShift(shop)
  const cart = ticket.lines.map(({ productId, quantity, unitPrice }) => ({ productId, quantity, unitPrice }))
  const cheaper = cart.map(line => ({ ...line, unitPrice: 1 }))
  // The ticket allows the platform's prices and no lower ones, and without the ticket those same
  // prices are refused.
  await expect(sell(shop, cheaper, { saleId })).rejects.toThrow('does not match the catalog price')
  await expect(sell(shop, cart)).rejects.toThrow('does not match the catalog price')
  expect(await sell(shop, cart, { saleId })).toMatchObject({ id: saleId, status: 'completed', total: 17 })
  expect([shop.handedOver, shop.announced()]).toEqual([[saleId], [saleId]])
  // Opening throws at once instead of rejecting, hence the function around it.
  expect(() => shop.open(order)).toThrow('Order already invoiced or cancelled.')
  expect(await shop.record(order)).toEqual({ saleId, created: false })
})

test('dishes without a product keep the customer’s names, at the register, on papers and when they come back', async () => {
  const shop = await openPlatformShop()
  await startShift(shop)
  // None of these has a product, so all three lines share one product and one price, and only
  // their ticket line ids tell them apart.
  const names = ['Soup', 'Date cake', 'x'.repeat(200)]
  const saleId = shop.open(orderOf(...names.map(name => item(name, 1500))))
  const ticket = await shop.request('sales:get', saleId)
  const namesOf = (sale: { lines: readonly { productName: string }[] }) =>
    sale.lines.map(line => line.productName)
  // A name may have 160 characters, the last of which is the ellipsis if it was cut.
  const cut = `${'x'.repeat(159)}…`
  // The lines come back sorted by name, not in the order of the items, and the destructuring below
  // relies on that.
  expect(namesOf(ticket)).toEqual(['Date cake', 'Soup', cut])

  // the cashier takes the cake out, and orders another dish of the same price in its place
  const [cake, soup, long] = ticket.lines
  const lineOf = (line = cake) => ({
    productId: line?.productId ?? '',
    unitPrice: 15,
    quantity: 1,
    ticketLineId: line?.id ?? '',
  })
  // Refers to the cake's line but names another product, so the line must be called Tea and not
  // keep the cake's name.
  const tea = { productId: shop.tea, ticketLineId: cake?.id ?? '' }
  const sold = await sell(shop, [lineOf(long), tea, lineOf(soup)], { saleId })
  expect(namesOf(sold)).toEqual(['Soup', 'Tea', cut])

  // A return names a product, not a line. Soup and the long name were sold as the same product, so
  // the credit note shows both.
  const note = await returnGoods(shop, sold, { [soup?.productId ?? '']: 1 })
  expect(namesOf(note)).toEqual([`Soup، ${cut}`])
  const { rows } = await shop.request('reports:sales-by-product', {
    from: '2020-01-01T00:00:00Z',
    to: '2100-01-01T00:00:00Z',
  })
  // The report adds up by product and therefore uses the product's own name instead of the
  // customers'.
  expect(rows).toMatchObject([{ productName: UNMATCHED_ITEMS_NAME }, { productName: 'Tea' }])
})

test('an order that is paid online while its ticket is open is settled as it was paid', async () => {
  const shop = await openPlatformShop()
  const saleId = shop.open(orderOf(item('Tea', 1150)))
  shop.report({ paymentStatus: 'paid' })
  // Neither the register nor the settling on delivery may take money for an order that has been
  // paid already.
  await expect(sell(shop, [{ productId: shop.tea }], { saleId })).rejects.toThrow(MUST_BE_REVIEWED)
  await expect(shop.settle(saleId)).rejects.toThrow(MUST_BE_REVIEWED)
  // The recorded order replaces the tea by bread within the same ticket. It keeps its id and its
  // cashier, and created is true because the ticket had not been completed before.
  expect(await shop.record(orderOf(item('Bread', 900)))).toEqual({ saleId, created: true })
  expect(await shop.request('sales:get', saleId)).toMatchObject({
    status: 'completed',
    total: 9,
    cashier: { id: shop.owner.id },
    suspendedLabel: null,
    lines: [{ productName: 'Bread' }],
    payments: [{ method: 'card', amount: 9 }],
  })
  expect(shop.announced()).toEqual([saleId])
})

// The state of the order before and after the cancellation: a linked order can be received again,
// while one under review stays there.
test.each([
  ['LINKED', 'RECEIVED'],
  ['REVIEW', 'REVIEW'],
] as const)('a cancelled ticket releases its order, which was %s and is then %s', async (before, after) => {
  const shop = await openPlatformShop()
  const order = orderOf(item('Tea', 1150))
  const cancelled = shop.open(order)
  shop.report({ state: before })
  await shop.request('sales:cancel', cancelled)
  expect(shop.links()).toEqual({ kitchen: null, inbox: null, state: after })

  const reopened = shop.open(order)
  // A cancelled ticket is not found again, so the order gets a new one.
  expect(reopened).not.toBe(cancelled)
  await shop.request('sales:cancel', reopened)
  // Cancelled tickets don't count as sales of the order either, so it can still be recorded, and
  // only this sale is announced.
  const { saleId, created } = await shop.record(order)
  expect([created, shop.announced()]).toEqual([true, [saleId]])
})

test('a ticket is settled once on delivery, with all that it holds', async () => {
  const shop = await openPlatformShop()
  const saleId = shop.open(
    orderOf(item('Tea', 1000, { quantity: 3, manualAddition: 'No sugar' }), item('Soup', 150)),
  )
  const { lines } = await shop.request('sales:get', saleId)
  // The calls run one after the other, so the second finds the completed sale instead of joining
  // the first.
  expect([await shop.settle(saleId), await shop.settle(saleId)]).toEqual([
    { saleId, created: true },
    { saleId, created: false },
  ])
  // Ids of the lines are left out and modifiers are compared by name alone. All the other fields
  // of the lines must be the same as on the ticket.
  const unchanged = lines.map(({ id, modifiers, ...line }) => ({
    ...line,
    modifiers: modifiers.map(({ name }) => expect.objectContaining({ name })),
  }))
  expect(await shop.request('sales:get', saleId)).toMatchObject({
    status: 'completed',
    lines: unchanged,
    notes: 'online-order:order-1',
    payments: [{ method: 'cash', amount: 11.5, reference: 'online-order:order-1' }],
  })
  expect(lastAudit(shop.db, 1)).toMatchObject([{ action: 'sale.platform-order-auto-collect' }])
  expect(shop.announced()).toEqual([saleId])
})

test('a ticket that the register completes meanwhile is not sold again', async () => {
  const shop = await openPlatformShop()
  const order = orderOf(item('Tea', 1150))
  const saleId = shop.open(order)
  const recording = shop.record(order) // waits for the platform's account, which is new
  await sell(shop, [{ productId: shop.tea }], { saleId })
  // The recording began first, but must return the register's sale instead of failing or selling
  // the order again.
  expect(await recording).toEqual({ saleId, created: false })
  expect(countRows(shop.db, sales)).toBe(1)
})

test('of old sales, only the notes name their order', async () => {
  const shop = await openPlatformShop()
  const noted = async (notes: string) => (await sell(shop, [{ productId: shop.tea }], { notes })).id
  // Begins with the marker of order-1, so a plain search for that text would find this sale too.
  // The one below is expected.
  await noted('online-order:order-10')
  const saleId = await noted('طلب صالة online-order:order-1')
  expect(await shop.record(orderOf(item('Tea', 1150)))).toEqual({ saleId, created: false })
  expect(() => shop.open(orderOf(item('Tea', 1150)))).toThrow('Order already invoiced or cancelled.')
})

test('a refused order leaves nothing behind', async () => {
  const shop = await openPlatformShop()
  const order = orderOf(item('Soup', 100))
  // The last call is wrapped in an async function, which turns the error that open throws at once
  // into a rejection like the others.
  const refusals: [() => Promise<unknown>, string][] = [
    [() => shop.record({ ...order, onlineOrderId: 'two words' }), 'Invalid platform order id.'],
    [() => shop.record(orderOf()), 'The platform order has no items.'],
    [() => shop.settle('unknown'), 'Order already invoiced or cancelled.'],
    [async () => shop.open(order, { ...shop.owner, id: 'system' }), 'Cashier session is no longer valid'],
  ]
  // Creates the platform's account before the tables are compared, as that would otherwise show up
  // as a difference.
  await shop.record({ ...orderOf(item('Tea', 100)), onlineOrderId: 'order-2' })
  const before = allRows(shop.db)
  for (const [refused, message] of refusals) await expect(refused()).rejects.toThrow(message)
  expect(allRows(shop.db)).toEqual(before)

  const { items } = await shop.request('users:list', { search: ONLINE_PLATFORM_USERNAME })
  // The account sells without having any role.
  expect(items).toMatchObject([{ roles: [] }])
  await expect(shop.request('users:disable', items[0]?.id ?? '')).rejects.toThrow('cannot be disabled')
  // Written directly into the table, because the request above refuses to disable this account.
  shop.db.execute(`UPDATE "User" SET "isActive" = 0 WHERE "username" = '${ONLINE_PLATFORM_USERNAME}'`)
  await expect(shop.record(order)).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })
  await shop.request('users:enable', items[0]?.id ?? '')
  // The same order goes through once the account is enabled, so the failed attempt has not blocked
  // it.
  expect(await shop.record(order)).toMatchObject({ created: true })
})
