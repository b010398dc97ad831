/*
 * Checks what the kitchen's card shows while an order is changed, opened at the register, sold or
 * paid. Each test starts its own platform and café, places an order, brings it over with `sync`
 * and reads the card with `open`, then acts on one side and reads the card again. What is expected
 * is mostly the first card itself, or that card with lines marked `added`, `removed` or `made`.
 * Changes on the platform reach the card only after another `sync`.
 */
import { expect, test } from 'vitest'
import type { RestaurantOrderStatus } from '#contract/restaurant.ts'
import { countRows } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell, startShift } from '#main/testing/test-sale.ts'
import { openTestCafe } from './test-cafe.ts'

const SOUP = { product_name: 'شوربة عدس', quantity: 2, total_price: 20, manual_addition: 'بدون بصل' }
const CAKE = { product_name: 'كيكة', quantity: 1, total_price: 12 }
const PAID = { payment_status: 'paid', payment_method: 'card' }
const MODES = [{ durable: true }, { durable: false }]

test.each(MODES)(
  'sold in the middle of cooking, an order still reads as the customer wrote it: %o',
  async mode => {
    await using platform = await startTestPlatform(mode)
    const { sync, open, move } = await openTestCafe(platform)
    const id = platform.place({ items: [SOUP, CAKE], notes: 'على السريع' })
    await sync()
    const [before] = await open()
    await move(before?.id ?? '', 'preparing')
    platform.change(id, PAID)
    // The card is read after two passes, so a repeated one must not double the lines either.
    for (const _ of [1, 2]) await sync()
    const { lines, orderNotes, total } = { ...before }
    expect(await open()).toMatchObject([
      { status: 'preparing', saleId: expect.any(String), payment: 'paid', lines, orderNotes, total },
    ])
    // Pins down the first card as well: the comparison above only says that the two cards agree,
    // not that either holds what the customer wrote.
    expect(lines).toEqual([
      { productName: 'شوربة عدس', quantity: 2, modifiers: [{ name: 'بدون بصل', quantity: 1 }] },
      { productName: 'كيكة', quantity: 1, modifiers: [] },
    ])
  },
)

test('what the cashier adds at the register is cooked as well', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const cafe = await openTestCafe(platform)
  const { request, sync, open } = cafe
  const tea = await createProduct(cafe, { name: 'شاي', sellingPrice: 5 })
  await startShift(cafe)
  platform.place({ items: [SOUP, CAKE] })
  await sync()
  const [order] = await open()
  const { saleId } = await request('online-orders:checkout', order?.id)
  // Opening the ticket alone must leave the card as it was; only the sale below may change it.
  expect((await open())[0]?.lines).toEqual(order?.lines)

  // The ticket's lines are told apart by quantity: sorted upwards, the single cake comes before
  // the two soups.
  const [cake, soup] = (await request('sales:get', saleId)).lines.toSorted((a, b) => a.quantity - b.quantity)
  if (!cake || !soup) throw new Error('The ticket has two lines')
  const cart = [
    { productId: soup.productId, quantity: 3, unitPrice: soup.unitPrice, manualAddition: 'بدون بصل' },
    { productId: cake.productId, unitPrice: cake.unitPrice, manualAddition: 'شمعة' },
    { productId: tea },
  ]
  await sell(cafe, cart, { saleId })
  // Three soups at 10, a cake at 12 and a tea at 5 make 47. Two of the soups were ordered, so they
  // keep their line and only the third stands apart as `added`. The candle changes how the cake is
  // made, not how many there are, so it appears on the cake's own line without another one.
  expect(await open()).toMatchObject([
    {
      payment: 'paid',
      total: 47,
      lines: [
        { productName: 'شوربة عدس', quantity: 2, modifiers: [{ name: 'بدون بصل' }] },
        { productName: 'كيكة', quantity: 1, modifiers: [{ name: 'شمعة' }] },
        { productName: 'شوربة عدس', quantity: 1, modifiers: [{ name: 'بدون بصل' }], mark: 'added' },
        { productName: 'شاي', quantity: 1, modifiers: [], mark: 'added' },
      ],
    },
  ])
})

test.each(MODES)(
  'a ticket that was opened before the customer changed and paid adds nothing: %o',
  async mode => {
    await using platform = await startTestPlatform(mode)
    const { request, sync, open } = await openTestCafe(platform)
    const id = platform.place({ items: [SOUP] })
    await sync()
    const [order] = await open()
    const { saleId } = await request('online-orders:checkout', order?.id)
    platform.change(id, { items: [SOUP, CAKE] })
    await sync()
    // The customer's change has cancelled the open ticket, so the payment that follows can't be
    // for its single soup; the card must end up with the two dishes of the changed order.
    expect(await request('sales:get', saleId)).toMatchObject({ status: 'cancelled' })
    platform.change(id, PAID)
    for (const _ of [1, 2]) await sync()
    expect(await open()).toMatchObject([
      { payment: 'paid', lines: [{ productName: 'شوربة عدس' }, { productName: 'كيكة' }] },
    ])
  },
)

test('neither does a ticket whose dish has got a product meanwhile', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const cafe = await openTestCafe(platform)
  const id = platform.place({ items: [SOUP] })
  await cafe.sync()
  const [order] = await cafe.open()
  await cafe.request('online-orders:checkout', order?.id)
  // From now on the dish's name belongs to a product, which it didn't when the ticket was opened.
  // The paid order must still match its old line, or the soup would show up once more as `added`.
  await createProduct(cafe, { name: 'شوربة عدس' })
  platform.change(id, PAID)
  await cafe.sync()
  expect(await cafe.open()).toMatchObject([{ payment: 'paid', lines: order?.lines }])
})

test('an option too long for an invoice stands once and whole on the kitchen’s card', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const { request, sync, open } = await openTestCafe(platform)
  // The repeated part has 9 characters, so 30 of them make 270, and the emoji adds two UTF-16
  // units at the very end. A card that took over a shortened text would lack the emoji or half of
  // it.
  platform.place({ items: [{ ...SOUP, manual_addition: `${'بدون بصل '.repeat(30)}🧅` }] })
  await sync()
  const [order] = await open()
  await request('online-orders:checkout', order?.id)
  expect((await open())[0]?.lines).toEqual(order?.lines)
})

test('what the cashier takes out or writes anew is made as it was sold', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const cafe = await openTestCafe(platform)
  const { request, sync, open } = cafe
  await startShift(cafe)
  platform.place({ items: [SOUP, CAKE] })
  await sync()
  const [order] = await open()
  const { saleId } = await request('online-orders:checkout', order?.id)
  const soup = (await request('sales:get', saleId)).lines.find(({ quantity }) => quantity === 2)
  if (!soup) throw new Error('The ticket has the soup')
  const { productId, unitPrice } = soup
  await sell(cafe, [{ productId, unitPrice, quantity: 1, manualAddition: 'بصل قليل' }], { saleId })
  // One of two soups was sold, for 10, and no cake. The remaining soup is made with the note from
  // the register, while the other soup and the cake stay visible as `removed`. Those two count
  // neither in `total` nor in `lineCount`.
  expect(await open()).toMatchObject([
    {
      total: 10,
      lineCount: 1,
      lines: [
        { productName: 'شوربة عدس', quantity: 1, modifiers: [{ name: 'بصل قليل' }] },
        { productName: 'شوربة عدس', quantity: 1, mark: 'removed' },
        { productName: 'كيكة', quantity: 1, mark: 'removed' },
      ],
    },
  ])
})

/**
 * The steps that the kitchen takes before the customer adds something; the last one is where the
 * order then stands.
 */
const ROADS: Record<string, readonly RestaurantOrderStatus[]> = {
  'before the kitchen begins': [],
  'in the middle of cooking': ['preparing'],
  'when it is ready': ['preparing', 'ready'],
  'after it was served': ['preparing', 'ready', 'completed'],
}
/**
 * Two modes times four roads give eight cases.
 */
const CASES = MODES.flatMap(mode => Object.entries(ROADS).map(([when, road]) => ({ ...mode, when, road })))

test.each(CASES)(
  'an addition to an invoiced order is cooked and settled ($when, durable: $durable)',
  async ({ durable, road }) => {
    await using platform = await startTestPlatform({ durable })
    const { db, request, sync, open, move } = await openTestCafe(platform)
    const id = platform.place({ ...PAID, items: [SOUP] })
    for (const _ of [1, 2]) await sync()
    const [order] = await open()
    const orderId = order?.id ?? ''
    await move(orderId, ...road)
    // No failure yet, so the one found further down comes from the addition.
    expect(await request('online-orders:status')).toMatchObject({ failures: [] })

    // the platform goes on saying how far the order was
    const status = road.at(-1) ?? 'received'
    platform.change(id, { status, items: [{ ...SOUP, quantity: 3, total_price: 30 }, CAKE] })
    await sync()
    // A second change that leaves the dishes alone must neither lose the open difference nor count
    // it twice.
    platform.change(id, { notes: 'على السريع' })
    await sync()
    // An order that was `ready` or `completed` has to go back to the kitchen, so it becomes
    // `pending` again and the two soups that exist already are marked `made`. One that is still
    // `preparing` just goes on with more lines.
    const isBack = road.length > 1
    const [changed] = await open()
    const soup = { productName: 'شوربة عدس', modifiers: [{ name: 'بدون بصل', quantity: 1 }] }
    // The soup went from 2 for 20 to 3 for 30, which leaves 1000 cents open, and the cake adds
    // 1200, together 2200. Only this difference is unsettled, not the whole order.
    expect(changed).toMatchObject({
      id: orderId,
      status: isBack ? 'pending' : (road[0] ?? 'pending'),
      lines: [
        { ...soup, quantity: 2, ...(isBack && { mark: 'made' }) },
        { ...soup, quantity: 1, mark: 'added' },
        { productName: 'كيكة', quantity: 1, mark: 'added' },
      ],
      unsettled: {
        items: [
          { productName: 'شوربة عدس', manualAddition: 'بدون بصل', quantity: 1, amountCents: 1000 },
          { productName: 'كيكة', quantity: 1, amountCents: 1200 },
        ],
        amountCents: 2200,
      },
    })
    expect(await request('online-orders:list')).toMatchObject([{ unsettled: changed?.unsettled }])
    const error = 'ORDER_CHANGED_AFTER_INVOICE +22.00'
    expect(await request('online-orders:status')).toMatchObject({ failures: [{ orderId: id, error }] })
    // The addition doesn't make a second sale by itself; it waits for staff.
    expect(countRows(db, sales)).toBe(1)

    // served, it stays in sight until somebody has dealt with the money
    const left = (['preparing', 'ready', 'completed'] as const).slice(isBack ? 0 : road.length)
    // Walks the rest of the way from where the order stands now. After going back, or if nothing
    // had begun, that is all three steps; from `preparing` it is `ready` and `completed`.
    await move(orderId, ...left)
    expect(await open()).toMatchObject([{ status: 'completed' }])
    // Settled twice with the same id, as by a double click: the second call must pass without an
    // error, and the audit below must still hold a single entry.
    for (const _ of [1, 2]) await request('online-orders:settle', changed?.unsettled?.id)
    expect([await open(), (await request('online-orders:status')).failures]).toEqual([[], []])
    const { items: audit } = await request('audit:list', {})
    expect(audit.filter(({ action }) => action === 'online-order.settle')).toMatchObject([
      { entityId: orderId, newValue: { onlineOrderId: id, amountCents: 2200 } },
    ])
  },
)
