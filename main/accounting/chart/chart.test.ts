/*
 * Runs the chart of accounts through its request channels against a test shop: enabling the books,
 * listing the accounts, and adding and updating them. The first two tests give the shop or its
 * chart some content before accounting is enabled, because enabling seeds the accounts and books
 * the opening balances in one go. Refusals are checked by comparing all rows before and after, so
 * a half-finished enabling would show. The expected entries are in cents, with credits as negative
 * amounts.
 */
import { eq } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { productCostStates } from '#main/catalog/stock/tables.ts'
import { allRows } from '#main/testing/all-rows.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier } from '#main/testing/test-purchase.ts'
import { onAccount, sell, startShift } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { accounts } from '../tables.ts'
import { entriesOf } from '../test-books.ts'

const HOLDINGS = { openingCash: 1000, openingBank: 0 }

test('the books open with what the shop has, is owed and owes, and only once', async () => {
  const shop = await openTestShop()
  const { db, request } = shop
  const tea = await createProduct(shop, { purchasePrice: 5, sellingPrice: 10, initialStock: 100 })
  const rug = await createProduct(shop, { initialStock: 0 })
  // Leaves the rug without a cost record, so the inventory expected below comes from the tea
  // alone.
  db.transaction(tx => tx.delete(productCostStates).where(eq(productCostStates.productId, rug)).run())
  await startShift(shop)
  const { id: noor } = await request('customers:create', { name: 'Noor', creditLimit: 500 })
  await sell(shop, [{ productId: tea, quantity: 20 }], onAccount(noor, 200))
  await buy(shop, await createSupplier(shop), [{ productId: tea, quantity: 26, unitPrice: 10 }])

  const status = await request('accounting:enable', HOLDINGS)
  expect(status).toMatchObject({ enabled: true, lockedThrough: null, pendingFailures: 0 })
  // 80 teas at 5.00, and 26 at 11.50 with the VAT that can't be recovered
  const opening =
    'Opening balances: cash 100000, inventory 69900, receivables 20000, payables -29900, opening_balance -160000'
  expect(entriesOf(db)).toEqual([opening])

  // Neither the refused second enabling nor the reconciling may change a row. The sale and the
  // purchase are already in the opening balances, so posting them again would count them twice.
  const before = allRows(db)
  await expect(request('accounting:enable', HOLDINGS)).rejects.toThrow('Accounting is already enabled.')
  expect(await request('accounting:reconcile')).toEqual({ posted: 0, failed: 0 })
  expect(allRows(db)).toEqual(before)
})

test('accounting stays off while an account of its own code is taken', async () => {
  const { db, request } = await openTestShop()
  // Seeding skips a code that exists, so this account keeps 1110 and no account gets the key cash.
  // Enabling must then fail as a whole, without leaving the other seeded accounts behind.
  const account = { code: '1110', nameAr: 'صندوق', nameEn: 'Till', type: 'asset' }
  await request('accounting:create-account', account)
  const before = allRows(db)
  await expect(request('accounting:enable', HOLDINGS)).rejects.toThrow('System account missing: cash')
  expect(allRows(db)).toEqual(before)
  expect(await request('accounting:status')).toMatchObject({ enabled: false, cutoverAt: null })
})

test('a shop without anything begins without an entry', async () => {
  const { db, request } = await openTestShop()
  await request('accounting:enable', { openingCash: 0, openingBank: 0 })
  // Amounts of zero make no lines, and without lines no entry is written.
  expect(entriesOf(db)).toEqual([])
  const chart = await request('accounting:accounts')
  // The 23 accounts with a system key can be posted to; the other six are the headings listed
  // below.
  expect(chart).toHaveLength(29)
  expect(chart.filter(({ isPostable }) => !isPostable).map(({ code }) => code)).toEqual([
    '1000',
    '1100',
    '2000',
    '3000',
    '4000',
    '5000',
  ])
  expect(chart.find(({ code }) => code === '1590')).toMatchObject({ type: 'asset', normalSide: 'credit' })
})

test('accounts are added under one of their type, renamed and switched off', async () => {
  const { db, request } = await openTestShop()
  await request('accounting:enable', { openingCash: 0, openingBank: 0 })
  const idOf = (code: string) => db.select().from(accounts).where(eq(accounts.code, code)).get()?.id
  const rent = { code: '5410', nameAr: 'الإيجار', nameEn: 'Rent', type: 'expense', parentId: idOf('5000') }
  const { id } = await request('accounting:create-account', rent)
  // Without fields of its own it repeats the code 5410, which is the duplicate refused next.
  const create = (fields: object) => request('accounting:create-account', { ...rent, ...fields })
  await expect(create({})).rejects.toThrow('Account code already exists.')
  // 4000 exists but is a revenue account, so an expense can't stand under it. It is refused with
  // the same words as a parent that doesn't exist.
  for (const parentId of [idOf('4000'), 'nowhere'])
    await expect(create({ code: '5420', parentId })).rejects.toThrow('Parent account must exist')

  const update = (fields: object) => request('accounting:update-account', fields)
  expect(await update({ id, nameEn: 'Shop rent', isActive: false })).toMatchObject({
    nameEn: 'Shop rent',
    nameAr: 'الإيجار',
    normalSide: 'debit',
    isActive: false,
    isSystem: false,
  })
  await expect(update({ id: idOf('1110'), isActive: false })).rejects.toThrow('System accounts')
  await expect(update({ id: 'nowhere' })).rejects.toMatchObject({ code: 'AUTH_NOT_FOUND' })
})
