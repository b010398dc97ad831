/*
 * Completes sales on a test register and compares the answer with what the database holds
 * afterwards: stock, batches, balances, audit records and events. Each test opens its own
 * register, so numbering starts at INV-000001 and no test depends on another. Most setup goes
 * through requests; direct SQL makes the states that are awkward to reach that way, such as an
 * existing debt or a failing write. Prices include VAT, so the expected tax is a part of the total
 * and not an addition to it.
 */
import { randomUUID } from 'node:crypto'
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { balanceOf } from '#main/catalog/index.ts'
import { getDiagnostics } from '#main/runtime/index.ts'
import { allRows } from '#main/testing/all-rows.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { saleInput, sell, startShift } from '#main/testing/test-sale.ts'
import {
  addCustomer,
  addOption,
  BUYER_VAT_NUMBER,
  lastAudit,
  openTestRegister,
  saleEvents,
} from '../test-register.ts'

/**
 * Tenders are in currency units, as a request carries them, while tables and events hold cents: a
 * total of 33 is stored as 3300.
 */
const cash = (amount: number) => ({ method: 'cash', amount }) as const
const credit = (amount: number) => ({ method: 'credit', amount }) as const

test('a sale that is sent again gets the first answer, and is sold once', async () => {
  const handedOver = new Map<string, number>()
  const shop = await openTestRegister({
    // Counts the calls by sale id, so a second sale would show up as a second entry and a repeated
    // hand-over as a higher count.
    processSaleForZatca: async id => handedOver.set(id, (handedOver.get(id) ?? 0) + 1),
  })
  const input = await saleInput(shop, [{ productId: shop.tea }])
  const key = randomUUID()
  // The input and the key stay the same for each call; the key is what marks a call as a repeat.
  const send = () => shop.router.request('sales:complete', input, () => {}, key)
  // Both requests are in progress at once, so the second can't simply find a finished answer. The
  // third, below, comes after the end.
  const [first, meanwhile] = await Promise.all([send(), send()])
  expect(first).toMatchObject({ sale: { invoiceNumber: 'INV-000001' }, receiptText: expect.any(String) })
  expect([meanwhile, await send()]).toEqual([first, first])
  // each time, as the process may have ended before it handed the sale over
  expect([...handedOver.values()]).toEqual([3])
  // One tea left the stock of 10 for three requests, and the next sale gets number 2, so the
  // repeats took no number either.
  expect(balanceOf(shop.db, shop.tea)).toBe(9)
  expect(await sell(shop, [{ productId: shop.tea }])).toMatchObject({ invoiceNumber: 'INV-000002' })
})

test('a sale is stored with its lines, tenders, stock, audit record and events', async () => {
  // A fixed time makes the exact `completedAt` of the event predictable.
  using _clock = testClock('2027-03-01T09:00:00.000Z')
  const shop = await openTestRegister()
  const { db, owner, tea, bread } = shop
  const zeroRated = { sku: 'ASP', name: 'Aspirin', sellingPrice: 2, taxCategory: 'Z' } as const
  // Nothing is received for this product, so selling three takes its stock to -3: missing stock
  // doesn't refuse the sale.
  const aspirin = await createProduct(shop, zeroRated)
  const shiftId = await startShift(shop)
  const customerId = await addCustomer(shop)
  const sale = await sell(
    shop,
    [
      { productId: tea, quantity: 2 },
      { productId: bread, discount: 0.75 },
      { productId: aspirin, quantity: 3 },
    ],
    {
      customerId,
      saleDiscount: 1,
      notes: ' Deliver at five ',
      payments: [
        { method: 'card', amount: 20, reference: 'A1' },
        { method: 'cash', amount: 15 },
      ],
    },
  )

  // The goods cost 23 + 5.75 + 6 = 34.75, and the discounts are 0.75 on the bread and 1 on the
  // sale. That 1 is spread over the line amounts 23, 5 and 6 as 0.68, 0.14 and 0.18, which gives
  // 22.32, 4.86 and 5.82, together 33. The tax inside tea is 22.32 × 15 / 115 = 2.91. The lines
  // come back by product name, not in the order of the cart.
  expect(sale).toMatchObject({
    invoiceNumber: 'INV-000001',
    status: 'completed',
    kind: 'sale',
    invoiceKind: 'simplified',
    subtotal: 34.75,
    discount: 1.75,
    tax: 3.54,
    total: 33,
    amountPaid: 35,
    change: 2,
    cashier: { id: owner.id, displayName: 'owner' },
    customer: { id: customerId, name: 'Noor' },
    notes: 'Deliver at five',
    lines: [
      {
        productName: 'Aspirin',
        taxRate: 0,
        taxCategory: 'Z',
        taxExemptionCode: 'VATEX-SA-35',
        lineTotal: 5.82,
      },
      { productName: 'Bread', unitPrice: 5.75, discount: 0.75, taxRate: 15, tax: 0.63, lineTotal: 4.86 },
      { productName: 'Tea', quantity: 2, taxExemptionCode: null, tax: 2.91, lineTotal: 22.32 },
    ],
    payments: [
      { method: 'card', amount: 20, reference: 'A1' },
      { method: 'cash', amount: 15, reference: null },
    ],
  })
  // Reading the sale later must give the same as the answer did, field by field.
  expect(await shop.request('sales:get', sale.id)).toEqual(sale)
  expect([tea, bread, aspirin].map(id => balanceOf(db, id))).toEqual([8, 9, -3])
  expect(lastAudit(db, 1)).toMatchObject([
    {
      action: 'sale.complete',
      entity: 'Sale',
      entityId: sale.id,
      actorUserId: owner.id,
      newValue: {
        invoiceNumber: 'INV-000001',
        totalCents: 3300,
        templateLayout: 'cafe',
        invoiceKind: 'simplified',
      },
    },
  ])

  const events = saleEvents(db)
  // `quantityOnHand` is the level after the movement: two of ten teas sold give -2 and 8.
  const issued = (productId: string, quantityDelta: number, quantityOnHand: number) => ({
    kind: 'stock issued',
    payload: {
      productId,
      type: 'sale',
      quantityDelta,
      quantityOnHand,
      referenceId: sale.id,
      actorUserId: owner.id,
    },
  })
  // Stock events follow the cart's order and come before the sale's own event, which is why that
  // one is at index 3 below.
  expect(events).toMatchObject([
    issued(tea, -2, 8),
    issued(bread, -1, 9),
    issued(aspirin, -3, -3),
    { kind: 'sale completed', entityId: sale.id },
  ])
  // `toEqual` also fails on an extra field, so this pins the whole payload. Amounts are in cents,
  // and the payments leave out the card's reference.
  expect(events[3]?.payload).toEqual({
    id: sale.id,
    invoiceNumber: 'INV-000001',
    kind: 'sale',
    status: 'completed',
    saleType: 'cash',
    cashierUserId: owner.id,
    customerId,
    customerName: 'Noor',
    shiftId,
    originalSaleId: null,
    returnReason: null,
    completedAt: '2027-03-01T09:00:00.000Z',
    subtotalCents: 3475,
    discountCents: 175,
    taxCents: 354,
    totalCents: 3300,
    amountPaidCents: 3500,
    changeCents: 200,
    lines: [
      expect.objectContaining({ productId: aspirin }),
      {
        productId: bread,
        productSku: 'BREAD',
        productName: 'Bread',
        quantity: 1,
        unitPriceCents: 575,
        discountCents: 75,
        taxRateBps: 1500,
        taxCents: 63,
        lineTotalCents: 486,
      },
      expect.objectContaining({ productId: tea }),
    ],
    payments: [
      { method: 'card', amountCents: 2000 },
      { method: 'cash', amountCents: 1500 },
    ],
  })
})

test('a product on two lines leaves its batches twice, and each movement has its cost', async () => {
  const shop = await openTestRegister()
  const productId = await createProduct(shop, { sellingPrice: 5 })
  // Two batches at the same cost. The first line takes 2 from the older and 1 from the newer; the
  // second must see that and take its 1 from the newer, which leaves 0 and 2.
  await shop.request('inventory:receive', { productId, quantity: 2, unitCost: 3 })
  await shop.request('inventory:receive', { productId, quantity: 4, unitCost: 3 })
  const sale = await sell(shop, [
    { productId, quantity: 3 },
    { productId, quantity: 1 },
  ])
  expect(sale.lines.map(line => line.quantity)).toEqual([3, 1])
  expect(shop.db.all(sql`SELECT "quantityOnHand" AS "left" FROM "ProductBatch" ORDER BY "seq"`)).toEqual([
    { left: 0 },
    { left: 2 },
  ])
  // One movement for each line, even where a line draws on two batches: 3 × 300 and 1 × 300 cents,
  // negative because the stock loses value.
  expect(
    shop.db.all(
      sql`SELECT "valueCents" FROM "InventoryMovement" WHERE "referenceId" = ${sale.id} ORDER BY "seq"`,
    ),
  ).toEqual([{ valueCents: -900 }, { valueCents: -300 }])
})

test('options are priced from the catalog, and stay on the sale when their group is saved again', async () => {
  const shop = await openTestRegister()
  // The request below sends only the option's id and quantity, so the name and price on the sale
  // must come from the catalog.
  const { groupId, optionId } = await addOption(shop, { name: 'Mint', price: 1.25 })
  const line = {
    productId: shop.tea,
    quantity: 2,
    modifiers: [{ optionId, quantity: 3 }],
    manualAddition: 'Hot',
  }
  // Option quantities count per unit sold: 2 × (11.50 + 3 × 1.25) = 30.50. The typed addition is
  // free and has no option id.
  const sale = await sell(shop, [{ productId: shop.bread }, line], { payments: [cash(50)] })
  // Passing the group id replaces the options of the same group, so a sale that looked them up
  // again would lose Mint.
  await addOption(shop, { name: 'Sage', price: 9 }, groupId)
  expect((await shop.request('sales:get', sale.id)).lines).toMatchObject([
    { productName: 'Bread', modifiers: [] },
    {
      unitPrice: 11.5,
      lineTotal: 30.5,
      modifiers: [
        { optionId, name: 'Mint', quantity: 3, unitPrice: 1.25 },
        { optionId: null, name: 'Hot', quantity: 1, unitPrice: 0 },
      ],
    },
  ])
})

test("a manager's price and VAT category are kept, and the rate is the shop's, not the product's", async () => {
  const shop = await openTestRegister()
  // With 5% inside the price, a tea at 21 holds 21 × 5 / 105 = 1 of tax. Category E has a rate of
  // 0 whatever the shop's rate is.
  shop.db.execute('UPDATE "SystemSettings" SET "defaultTaxRateBps" = 500')
  const sale = await sell(shop, [
    { productId: shop.bread, taxCategory: 'E' },
    { productId: shop.tea, unitPrice: 21 },
  ])
  expect(sale.lines).toMatchObject([
    { taxCategory: 'E', taxExemptionCode: 'VATEX-SA-29', taxRate: 0, tax: 0 },
    { unitPrice: 21, taxRate: 5, tax: 1 },
  ])
})

// Columns: limit, tenders, balance afterwards, amount paid. A limit of 0 means none, and reaching
// the limit exactly is allowed: 100 + 56.50 = 156.50. In the third row the account takes 86.50 -
// 30 = 56.50, not the 1 that was tendered, yet the amount paid is 30 + 1. In the last row nothing
// is left to owe, so the limit isn't applied.
test.each([
  ['all on account, without a limit', 0, [credit(86.5)], 186.5, 86.5],
  ['a part on account, up to the limit', 156.5, [cash(30), credit(56.5)], 156.5, 86.5],
  ['a "credit" tender that understates the rest', 0, [cash(30), credit(1)], 156.5, 31],
  ['more than the total in cash, already over the limit', 50, [cash(100)], 100, 100],
])(
  '86.50 on credit to a customer who owes 100: %s',
  async (_, creditLimit, payments, balance, amountPaid) => {
    const shop = await openTestRegister()
    const customerId = await addCustomer(shop, { creditLimit })
    // Set directly, because the debt must be there before the sale, even above the limit of 50 in
    // the last row.
    shop.db.execute('UPDATE "Customer" SET "balanceCents" = 10000')
    const cart = [{ productId: shop.tea, unitPrice: 86.5 }]
    const sale = await sell(shop, cart, { saleType: 'credit', customerId, payments })
    // Change stays 0 even when 100 in cash meets a total of 86.50: only cash sales give change.
    expect(sale).toMatchObject({ saleType: 'credit', amountPaid, change: 0 })
    expect(await shop.request('customers:get', customerId)).toMatchObject({ balance })
  },
)

test("the buyer's VAT number decides the kind of invoice, and forcing another is audited", async () => {
  const shop = await openTestRegister()
  const cart = [{ productId: shop.tea }]
  const customerId = await addCustomer(shop, { vatNumber: BUYER_VAT_NUMBER })
  expect(await sell(shop, cart, { customerId })).toMatchObject({ invoiceKind: 'standard' })
  expect(lastAudit(shop.db, 1)).toMatchObject([{ action: 'sale.complete' }])

  // The customer still has a valid VAT number, so only the override can make this invoice a
  // simplified one.
  const forced = await sell(shop, cart, { customerId, kindOverride: 'simplified' })
  expect(forced.invoiceKind).toBe('simplified')
  expect(lastAudit(shop.db, 2)).toMatchObject([
    { action: 'sale.complete' },
    { action: 'sale.kind.override', newValue: { kindOverride: 'simplified', invoiceKind: 'simplified' } },
  ])

  // A disabled customer is dropped from a cash sale instead of refusing it. The VAT number goes
  // too, so the kind falls back to simplified.
  await shop.request('customers:disable', customerId)
  expect(await sell(shop, cart, { customerId })).toMatchObject({ customer: null, invoiceKind: 'simplified' })
})

// The business track wins over the branch's layout, which counts only when there is no track.
test.each([
  ['retail', 'cafe', 'retail'],
  ['cafe', 'retail', 'cafe'],
  [undefined, 'retail', 'retail'],
] as const)(
  'track %s and a branch laid out as %s give the layout %s',
  async (track, templateLayout, expected) => {
    const shop = await openTestRegister({ getBusinessTrack: () => track })
    await shop.request('settings:update-branch', { name: 'Main', code: 'MAIN', templateLayout })
    expect((await sell(shop, [{ productId: shop.tea }])).templateLayout).toBe(expected)
  },
)

test('a sale whose last write fails leaves nothing but a gap in the numbers', async () => {
  const shop = await openTestRegister()
  const { db, tea, bread, owner } = shop
  const customerId = await addCustomer(shop)
  const cart = [{ productId: tea }, { productId: bread }]
  // The full total, 11.50 + 5.75, goes on account, so the customer's balance is among the things
  // that must be undone.
  const onAccount = () => sell(shop, cart, { saleType: 'credit', customerId, payments: [credit(17.25)] })
  // The sale's event is written after its stock events, so by the time this trigger fires the
  // other writes have been made and must all be rolled back.
  db.execute(`CREATE TRIGGER "full" BEFORE INSERT ON "SyncEvent" WHEN NEW."entityType" = 'sale'
    BEGIN SELECT RAISE(ABORT, 'disk full'); END`)
  const before = allRows(db)

  await expect(onAccount()).rejects.toMatchObject({
    code: 'VALIDATION_FAILED',
    message:
      `Sale could not be saved (P2010): saleType=credit lines=2 products=[${tea},${bread}] cashier=${owner.id} ` +
      `customer=${customerId} shift=none payments=[credit] resume=new`,
  })
  // The sequence has moved on although the sale was undone, so a number that was drawn is not
  // given out again.
  expect(allRows(db)).toEqual({ ...before, InvoiceSequence: [expect.objectContaining({ nextNumber: 2 })] })
  expect(getDiagnostics()).toContainEqual(
    expect.objectContaining({ scope: 'sales.complete', level: 'error' }),
  )

  // The same sale now succeeds, with number 2: number 1 stays a gap.
  db.execute('DROP TRIGGER "full"')
  expect((await onAccount()).invoiceNumber).toBe('INV-000002')
})
