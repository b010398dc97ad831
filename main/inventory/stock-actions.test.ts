/*
 * Tests the manual stock actions and the purchase lines through the requests a client would send,
 * then looks at the rows, balances and events they leave. Some states can't be reached by a
 * request alone, so the tests write those directly with SQL or with `sell`, which takes stock
 * below zero. Refusals are checked twice: by their message, and by a standing that is the same
 * before and after.
 */
import { sql } from 'drizzle-orm'
import { expect, onTestFinished, test, vi } from 'vitest'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier } from '#main/testing/test-purchase.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { issuePurchaseReturnLinesTx } from './purchase-lines.ts'
import { sell, standingOf, stockEvents } from './test-stock.ts'

const refused = (message: string, code = 'VALIDATION_FAILED') => ({ code, message })
const BATCHES_SHORT = 'Insufficient batch stock for this operation.'

test('a receipt writes its batch, movement, audit record and outbox event', async () => {
  const shop = await openTestShop()
  const { db, request } = shop
  const productId = await createProduct(shop, { purchasePrice: 2.5 })
  const received = await request('inventory:receive', {
    productId,
    quantity: 5,
    producedAt: '2026-01-01',
    expiresAt: '2999-03-01',
    batchNumber: ' B1 ',
    notes: 'by van',
  })
  // Months count from 0, so 2 is March. Goods last to the end of their expiry day in local time,
  // while production counts from the start of its day.
  const expiresAt = new Date(2999, 2, 1, 23, 59, 59, 999).toISOString()
  const producedAt = new Date(2026, 0, 1).toISOString()
  expect(received).toMatchObject({
    type: 'receive',
    quantityDelta: 5,
    unitCost: 2.5,
    expiresAt,
    notes: 'by van',
  })
  expect(received).toMatchObject({ referenceType: 'ProductBatch', condition: 'good' })
  // Without a source document, the movement refers to the batch it created, which is how the batch
  // is found here.
  expect(db.get(sql`SELECT * FROM "ProductBatch" WHERE "id" = ${received.referenceId}`)).toMatchObject({
    quantityOnHand: 5,
    unitCostCents: 250,
    batchNumber: 'B1',
    producedAt,
    expiresAt,
  })
  const { items } = await request('audit:list', { search: 'inventory.receive' })
  expect(items).toMatchObject([
    {
      entity: 'StockBalance',
      entityId: productId,
      newValue: { quantity: 5, producedAt, expiresAt, batchNumber: 'B1' },
    },
  ])
  // a unit cost of 0 is used, not treated as missing
  expect(await request('inventory:receive', { productId, quantity: 1, unitCost: 0 })).toMatchObject({
    unitCost: 0,
  })
})

test('what the stock does not allow is refused and changes nothing', async () => {
  const shop = await openTestShop()
  const { db, request } = shop
  const productId = await createProduct(shop, { name: 'Tea' })
  const dated = await createProduct(shop, { trackExpiry: true })
  await request('inventory:receive', { productId, quantity: 3 })
  await request('inventory:receive', { productId, quantity: 2 })
  // Of 5 pieces, the 2 of the second receipt now count as expired and 3 stay good.
  db.transaction(tx => {
    tx.run(sql`UPDATE "ProductBatch" SET "condition" = 'expired' WHERE "quantityOnHand" = 2`)
  })
  const before = standingOf(db, productId)
  // 6 is more than the whole balance, while 4 fits the balance but not the 3 good pieces; the two
  // cases have different messages.
  const requests = [
    ['inventory:issue', { quantity: 6 }, refused('Insufficient stock to issue.')],
    ['inventory:issue', { quantity: 4 }, refused(BATCHES_SHORT)],
    ['inventory:write-off', { quantity: 6, type: 'damage' }, refused('Insufficient stock to write off.')],
    // undated stock is never expired
    ['inventory:write-off', { quantity: 1, type: 'expiry' }, refused(BATCHES_SHORT)],
    ['inventory:adjust', { quantity: 5 }, refused('Counted quantity matches current stock.')],
    ['inventory:receive', { quantity: 1, expiresAt: 'soon' }, refused('Invalid expiry date.')],
    [
      'inventory:receive',
      { productId: dated, quantity: 1 },
      refused('Expiry date is required for this product.'),
    ],
    [
      'inventory:issue',
      { productId: 'none', quantity: 1 },
      refused('The requested product was not found.', 'AUTH_NOT_FOUND'),
    ],
  ] as const
  // A `productId` in the row replaces the common one, because the input is spread last.
  for (const [channel, input, refusal] of requests)
    await expect(request(channel, { productId, ...input })).rejects.toMatchObject(refusal)

  const giveBack = (...quantities: number[]) =>
    db.transaction(tx => {
      const lines = quantities.map(quantity => ({ productId, quantity }))
      issuePurchaseReturnLinesTx(tx, 'system', 'r1', lines)
    })
  // The first line alone would succeed and leave 3 pieces. The second fails, the transaction is
  // undone, and the 2 pieces must be back.
  expect(() => giveBack(2, 4)).toThrow('Insufficient stock to return Tea.')
  expect(standingOf(db, productId)).toEqual(before)
})

test('an adjustment moves the difference to the balance, and a surplus goes into one batch', async () => {
  const shop = await openTestShop()
  const { db, request } = shop
  const productId = await createProduct(shop)
  // The stock starts at -5, so a count of 3 is a surplus of 8.
  sell(db, productId, 5)
  expect(await request('stock:adjust', { productId, quantity: 3 })).toEqual({ ok: true })
  // The batch holds the whole surplus of 8, although the balance is 3.
  expect(standingOf(db, productId)).toMatchObject({ balance: 3, batches: [8] })
  // This channel answers with the movement, where `stock:adjust` above gives only `ok`.
  const lowered = await request('inventory:adjust', { productId, quantity: 0, reason: 'broken shelf' })
  expect(lowered).toMatchObject({
    quantityDelta: -3,
    notes: 'broken shelf',
    referenceType: 'ManualAdjustment',
  })
})

test('stock that came without batches can be issued, written off and corrected', async () => {
  const shop = await openTestShop()
  const { db, request } = shop
  // The opening 10 pieces are in no batch. 10 + 2 - 4 - 4 leaves 4, so both the issue and the
  // write-off have to draw on unbatched stock, and the count to 1 removes 3 more.
  const productId = await createProduct(shop, { initialStock: 10 })
  await request('inventory:receive', { productId, quantity: 2 })
  await request('inventory:issue', { productId, quantity: 4 })
  await request('inventory:write-off', { productId, quantity: 4, type: 'damage' })
  await request('inventory:adjust', { productId, quantity: 1 })
  expect(standingOf(db, productId)).toMatchObject({ balance: 1, batches: [] })
})

test('two lines of one purchase are received one after the other', async () => {
  const shop = await openTestShop()
  const { db, request } = shop
  const productId = await createProduct(shop)
  // A balance of -3 makes the order of the lines visible: the first brings it to -1, the second to
  // 9.
  sell(db, productId, 3)
  const supplierId = await createSupplier(shop, { profile: { vatStatus: 'unregistered' } })
  const { id: purchaseId } = await buy(shop, supplierId, [
    { productId, quantity: 2, unitPrice: 1 },
    { productId, quantity: 10, unitPrice: 1.01, discount: 0.05, expiresAt: '2999-01-01' },
  ])
  // The first line only fills the gap and leaves no batch with stock; the second puts 9 of its 10
  // pieces into one. Those 10 cost 10.10 - 0.05 = 10.05, and nine tenths of that is 9.05 to the
  // cent.
  expect(standingOf(db, productId)).toMatchObject({ balance: 9, batches: [9], valueCents: 905 })
  // The newest movement comes first, so the second line leads. Its unit cost stays at 1.01,
  // without the discount.
  const { items } = await request('inventory:movements:list', { type: 'purchase_receive' })
  expect(items).toMatchObject([
    {
      quantityDelta: 10,
      unitCost: 1.01,
      expiresAt: new Date('2999-01-01T23:59:59.999').toISOString(),
      referenceId: purchaseId,
    },
    { quantityDelta: 2, unitCost: 1, expiresAt: null, referenceType: 'Purchase' },
  ])
  // Each event carries the balance after its movement, not the quantity moved.
  expect(stockEvents(db)).toEqual(['issued -3', 'received -1', 'received 9'])

  // Deactivates all products, so that the next purchase line can't find an active one.
  db.transaction(tx => {
    tx.run(sql`UPDATE "Product" SET "isActive" = 0`)
  })
  await expect(buy(shop, supplierId, [{ productId }])).rejects.toThrow(
    'One or more products are unavailable.',
  )
})

test('goods that never expire can be received west of Greenwich', async () => {
  // In this zone the local end of 9999-12-31 falls in the year 10000 in UTC, which an ISO string
  // writes in a longer form with a sign. The expected answer stays within 9999.
  vi.stubEnv('TZ', 'America/Los_Angeles')
  onTestFinished(() => void vi.unstubAllEnvs())
  const shop = await openTestShop()
  const productId = await createProduct(shop)
  await shop.request('inventory:receive', { productId, quantity: 1, expiresAt: '9999-12-31' })
  const { items } = await shop.request('inventory:movements:list', {})
  expect(items[0]?.expiresAt).toBe('9999-12-31T23:59:59.999Z')
})

// A million pieces at 99,999,999,900 cents come to about 1e17, beyond 2^53 (about 9e15), up to
// which a JavaScript number holds each integer exactly.
test('a receipt whose value cannot be counted exactly is refused, and nothing is written', async () => {
  const shop = await openTestShop()
  const productId = await createProduct(shop)
  const before = standingOf(shop.db, productId)
  await expect(
    shop.request('inventory:receive', { productId, quantity: 1_000_000, unitCost: 999_999_999 }),
  ).rejects.toMatchObject(refused(failureMessages.amountTooLarge.en))
  expect(standingOf(shop.db, productId)).toEqual(before)
})
