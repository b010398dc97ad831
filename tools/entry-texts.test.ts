/*
 * Drives one shop through sales, purchases, payments, cash movements, stock work, an asset's life
 * and a year's close, so that the books write their entries by themselves. What they wrote is then
 * checked twice: the sources and the stock movement types must match the full lists, and no
 * entry's text may hold a lower-case Latin letter. The first check gives the second its worth,
 * since the text of a source that no step triggers would otherwise go unread.
 */
import { expect, test } from 'vitest'
import { shellLabel } from '#common/label.ts'
import type { EntrySource } from '#contract/accounting-results.ts'
import { cashTransactionKindSchema } from '#contract/cash.ts'
import { missingCashDraft } from '#main/accounting/journal/money-drafts.ts'
import { STOCK_OPS } from '#main/catalog/stock/movement-types.ts'
import { inventoryMovements } from '#main/catalog/stock/tables.ts'
import { closeUntil } from '#main/testing/close-until.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier, returnToSupplier } from '#main/testing/test-purchase.ts'
import { onAccount, returnGoods, sell, startShift } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { entrySources } from '#renderer/accounting/accounting-labels.ts'
import { entryText } from '#renderer/accounting/names.ts'

test('whatever the books write by themselves has an Arabic text', async () => {
  // `using` disposes of the clock when the test ends, even by a failed expectation.
  using clock = testClock('2027-12-20T09:00:00.000Z')
  const shop = await openTestShop()
  const { db, request } = shop
  const tea = await createProduct(shop, { purchasePrice: 5, sellingPrice: 23 })
  await request('accounting:enable', { openingCash: 1000, openingBank: 0 })
  await request('shifts:end', { shiftId: await startShift(shop), actualCash: 1 })

  const { id: customerId } = await request('customers:create', { name: 'Noor' })
  const supplierId = await createSupplier(shop)
  await returnToSupplier(shop, await buy(shop, supplierId, [{ productId: tea, quantity: 50 }]), { [tea]: 1 })
  await returnGoods(shop, await sell(shop, [{ productId: tea }], onAccount(customerId, 23)), { [tea]: 1 })
  await request('customers:record-payment', { customerId, method: 'cash', amount: 5 })
  await request('suppliers:record-payment', { supplierId, method: 'cash', amount: 5 })
  const { id: sessionId } = await request('cash:open', { openingBalance: 0 })
  // The kinds come from the contract's schema, so one that is added there is run here too.
  for (const kind of cashTransactionKindSchema.options)
    await request('cash:transact', { sessionId, kind, amount: 5 })

  const goods = { productId: tea, quantity: 2 }
  await request('inventory:issue', goods)
  await request('inventory:adjust', goods)
  const { id: stocktakeId } = await request('inventory:stocktake:start', { label: 'Count' })
  await request('inventory:stocktake:update-line', { stocktakeId, productId: tea, countedQty: 9 })
  await request('inventory:stocktake:complete', stocktakeId)
  // This date is already past on the clock's 20 December, so the goods are expired when the
  // write-off below comes.
  await request('inventory:receive', { ...goods, expiresAt: '2027-12-01' })
  for (const type of ['expiry', 'damage']) await request('inventory:write-off', { ...goods, type })

  const bought = { purchaseDate: '2027-12-20', fundedFrom: 'cash', cost: 100 }
  // The name has no Latin letters: in an entry's text they would fail the last check.
  const fridge = { name: 'ثلاجة', salvage: 0, usefulLifeMonths: 9 }
  const { id: assetId } = await request('accounting:create-asset', { ...fridge, ...bought })
  // The disposal below is dated on the day reached here, and 2027 is over by then, so that its
  // close can follow.
  await closeUntil(shop, clock, '2028-01-02T09:00')
  await request('accounting:run-depreciation')
  const sold = { proceeds: 50, receivedIn: 'cash', date: '2028-01-02' }
  await request('accounting:dispose-asset', { ...sold, assetId })
  await request('accounting:close-year', { year: 2027 })
  const [payment] = (await request('accounting:journal', { sourceType: 'customer_payment' })).items
  await request('accounting:reverse', { entryId: payment?.id, reason: '' })

  // The page must hold the whole journal: an entry beyond the 200th would be missing from both
  // checks.
  const { items } = await request('accounting:journal', { pageSize: 200 })
  const written: { sourceType: EntrySource; description: string }[] = [
    ...items,
    { sourceType: 'cash_tx', description: missingCashDraft({ byCardCents: 1 })?.description ?? '' },
  ]
  // No step writes an entry by hand, so that source is added here. Sets ignore repeats and differ
  // both ways: for a listed source that nothing wrote, and for a written one that the list lacks.
  expect(new Set([...written.map(({ sourceType }) => sourceType), 'manual'])).toEqual(
    new Set(Object.keys(entrySources)),
  )
  const moved = db.select({ type: inventoryMovements.type }).from(inventoryMovements).all()
  expect(new Set(moved.map(({ type }) => type))).toEqual(new Set(Object.keys(STOCK_OPS)))
  const texts = written.map(entry => entryText(entry, label => shellLabel(label, 'rtl')))
  // Capitals and digits pass, so "INV-12" would be accepted, but "Sale INV-12" would be reported
  // for its "ale". Comparing the filtered list with an empty one shows all offending texts at
  // once.
  expect(texts.filter(text => /[a-z]/.test(text))).toEqual([])
})
