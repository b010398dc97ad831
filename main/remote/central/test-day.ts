/*
 * Plays one trading day against a test shop and, after each step, hands out the outbox events that
 * step must have caused. It is a generator, so the code between two yields runs only when the
 * consumer asks for the next list, which lets it look at the outbox in between. Ids from earlier
 * steps, such as those of tea, milk, the customer and the shift, are carried into later ones, so
 * the order of the steps matters.
 */
import { insertRow, newId, type Tx } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier, returnToSupplier } from '#main/testing/test-purchase.ts'
import { onAccount, returnGoods, sell, startShift, writeDebitNote } from '#main/testing/test-sale.ts'
import type { openTestShop } from '#main/testing/test-shop.ts'

type Shop = Awaited<ReturnType<typeof openTestShop>>

/** An outbox event's kind and record. A movement's id is left out where its request doesn't answer it. */
type Announced = readonly [kind: string, entityId?: string]

/** A day with every change that the central server hears of. After each, it yields the events that must be there. */
export async function* dayOfTrade(shop: Shop): AsyncGenerator<readonly Announced[]> {
  const { db, request } = shop
  const { id: categoryId } = await request('categories:create', { name: 'Drinks' })
  yield [['category created', categoryId]]
  await request('categories:update', { categoryId, name: 'Hot drinks' })
  yield [['category updated', categoryId]]
  const tea = await createProduct(shop, {
    sku: 'TEA',
    name: 'Tea',
    nameAr: 'شاي',
    categoryId,
    initialStock: 12,
    purchasePrice: 4,
    sellingPrice: 11.5,
  })
  yield [['product created', tea]]
  const row = { unit: 'pc', purchasePrice: '3', sellingPrice: '10' }
  const rows = [
    { ...row, sku: 'TEA', name: 'Tea' },
    { ...row, sku: 'MILK', name: 'Milk', initialStock: '5' },
  ]
  // Tea's SKU exists already, so in this mode its row updates the product, while milk's row
  // creates one. Hence one event of each kind.
  await request('products:import-execute', { rows, duplicateSkuMode: 'update' })
  // The list is searched for the new product's id, which later steps need.
  const milk = (await request('products:list', { search: 'MILK' })).items[0]?.id ?? ''
  yield [
    ['product updated', tea],
    ['product created', milk],
  ]
  // Two changes share one yield, so the same event is expected twice and not merged into one.
  await request('products:disable', milk)
  await request('products:enable', milk)
  yield [
    ['product updated', milk],
    ['product updated', milk],
  ]
  await request('categories:disable', categoryId)
  yield [['category updated', categoryId]]
  const { id: customerId } = await request('customers:create', { name: 'Noor', creditLimit: 500 })
  yield [['customer created', customerId]]
  await request('customers:update', { customerId, phone: '0501' })
  yield [['customer updated', customerId]]

  const { id: sessionId } = await request('cash:open', { openingBalance: 100 })
  yield [['cash_session opened', sessionId]]
  const shiftId = await startShift(shop)
  yield [['shift opened', shiftId]]
  // One stock issue is expected per product. The 43 on account stays within the customer's credit
  // limit of 500.
  const sale = await sell(
    shop,
    [{ productId: tea, quantity: 3 }, { productId: milk }],
    onAccount(customerId, 43),
  )
  yield [['stock issued'], ['stock issued'], ['sale completed', sale.id]]
  const creditNote = await returnGoods(shop, sale, { [tea]: 1 })
  yield [['stock received'], ['sale returned', creditNote.id]]
  // A debit note is announced as a completed sale and, unlike the credit note before it, lists no
  // stock movement.
  const debitNote = await writeDebitNote(shop, sale, { [milk]: 2.3 })
  yield [['sale completed', debitNote.id]]
  await request('customers:record-payment', { customerId, method: 'cash', amount: 20 })
  yield [['customer_payment created']]
  // Only the cancellation is expected as an event; the suspended sale is inserted straight into
  // the table.
  const ticket = db.transaction(tx => suspendSale(tx, sale.cashier.id))
  await request('sales:cancel', ticket)
  yield [['sale cancelled', ticket]]

  const productId = tea
  yield [['stock received', (await request('inventory:receive', { productId, quantity: 5 })).id]]
  yield [['stock issued', (await request('inventory:issue', { productId, quantity: 2 })).id]]
  yield [['stock adjusted', (await request('inventory:adjust', { productId, quantity: 20 })).id]]
  const damaged = await request('inventory:write-off', { productId, quantity: 1, type: 'damage' })
  yield [['stock written_off', damaged.id]]
  const { id: stocktakeId } = await request('inventory:stocktake:start', { label: 'Evening' })
  await request('inventory:stocktake:update-line', { stocktakeId, productId, countedQty: 18 })
  // Milk came in with 5 and was sold once, so a count of 4 finds no difference. Only tea's count
  // leads to an adjustment, hence the single event below.
  await request('inventory:stocktake:update-line', { stocktakeId, productId: milk, countedQty: 4 })
  await request('inventory:stocktake:complete', stocktakeId)
  yield [['stock adjusted']]
  const purchase = await buy(shop, await createSupplier(shop), [{ productId, quantity: 4 }])
  yield [['stock received']]
  await returnToSupplier(shop, purchase, { [tea]: 1 })
  yield [['stock issued']]

  await request('cash:transact', { sessionId, kind: 'deposit', amount: 30 })
  yield [['cash_transaction created']]
  await request('shifts:end', { shiftId, actualCash: 0 })
  yield [['shift closed', shiftId]]
  // The opening balance of 100 plus the deposit of 30.
  await request('cash:close', { sessionId, actualBalance: 130 })
  yield [['cash_session closed', sessionId]]
}

/** As a table of the online orders is opened at the register. */
function suspendSale(tx: Tx, cashierUserId: string): string {
  const id = newId()
  // The tax lies within the total: 1000 net and 150 tax make 1150 cents.
  const amounts = { subtotalCents: 1150, discountCents: 0, taxCents: 150, totalCents: 1150 }
  insertRow(tx, sales, { id, cashierUserId, status: 'suspended', saleType: 'cash', ...amounts })
  return id
}
