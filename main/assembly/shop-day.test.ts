/*
 * Plays one trading day in a shop with two users and then compares the places where its figures
 * end up. Huda, a manager, and Sami, a cashier, each have a browser and a shift, while the cash
 * session is a third pot of money with its own opening balance. The steps build on one another:
 * invoice numbers, stock levels and Noor's balance carry over, so a sale added or moved changes
 * the expected lists further down.
 */
import { expect, test } from 'vitest'
import { syncEvents } from '#main/runtime/sync-outbox/tables.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { onAccount, returnGoods, sell, startShift, writeDebitNote } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

// Every expected figure was worked out by hand. Prices include 15 % VAT, but aspirin is zero-rated.

test('after a day of trade, stock, accounts, cash and the outbox agree', async () => {
  const shop = await openTestShop({ staff: { huda: 'manager', sami: 'cashier' } })
  const [huda, sami] = [shop.openBrowser(), shop.openBrowser()]
  await huda.signIn('huda')
  await sami.signIn('sami')

  // The tax category hangs on the name: only a product called exactly `Aspirin` gets `Z`.
  const stock = (name: string, purchasePrice: number, sellingPrice: number, initialStock: number) =>
    createProduct(huda, {
      name,
      purchasePrice,
      sellingPrice,
      initialStock,
      taxCategory: name === 'Aspirin' ? 'Z' : 'S',
    })
  const tea = await stock('Tea', 6, 11.5, 20)
  const coffee = await stock('Coffee', 5, 14, 10)
  const aspirin = await stock('Aspirin', 4, 8, 5)
  const { options } = await huda.request('modifiers:save-group', {
    name: 'Extras',
    options: [{ name: 'Extra shot', price: 3.25 }],
  })
  // The whole group is picked, so each coffee costs 14.00 + 3.25 = 17.25.
  const extraShot = options.map(({ id }) => ({ optionId: id }))
  const { id: noor } = await huda.request('customers:create', { name: 'Noor', creditLimit: 70 })

  // the morning
  const { id: sessionId } = await huda.request('cash:open', { openingBalance: 500 })
  const hudasShift = await startShift(huda, 200)
  const samisShift = await startShift(sami, 100)

  // 3 × 11.50; 34.50 stay in the drawer
  const teas = await sell(sami, [{ productId: tea, quantity: 3 }], {
    payments: [{ method: 'cash', amount: 50 }],
  })
  // 2 × 17.25 + 8.00; the card pays 20.00, and 22.50 stay in the drawer
  const coffees = await sell(
    sami,
    [{ productId: coffee, quantity: 2, modifiers: extraShot }, { productId: aspirin }],
    {
      payments: [
        { method: 'card', amount: 20 },
        { method: 'cash', amount: 30 },
      ],
    },
  )
  // 4 × 11.50; Noor owes 36.00
  const noorsTeas = await sell(sami, [{ productId: tea, quantity: 4 }], onAccount(noor, 36, 10))
  // 34.50 − 2.50 + 8.00, less a tenth: 28.80 for the tea and 7.20 for the aspirin
  const bargain = await sell(huda, [{ productId: tea, quantity: 3, discount: 2.5 }, { productId: aspirin }], {
    saleDiscount: 4,
    payments: [{ method: 'card', amount: 36 }],
  })
  // Noor owes 64.00, and one more tea would pass her limit
  const noorsCoffees = await sell(huda, [{ productId: coffee, quantity: 2 }], onAccount(noor, 28))
  // 64.00 + 11.50 = 75.50 is above 70.00. The refusal must leave nothing behind: the invoice list
  // and the outbox below have no trace of it.
  await expect(sell(sami, [{ productId: tea }], onAccount(noor, 11.5))).rejects.toThrow('credit limit')

  // the afternoon
  await expect(returnGoods(sami, bargain, { [tea]: 1 })).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })
  // The refund is in cash when no method is named, although this sale was paid by card. One of the
  // three teas is worth 28.80 / 3 = 9.60.
  await returnGoods(huda, bargain, { [tea]: 1 })
  await returnGoods(huda, bargain, { [tea]: 2 }, { refundMethod: 'card' })
  await returnGoods(huda, coffees, { [coffee]: 1 })
  await returnGoods(huda, noorsTeas, { [tea]: 1 }, { refundMethod: 'credit' }) // Noor owes 52.50
  await writeDebitNote(huda, noorsCoffees, { [coffee]: 5.75 }, { paymentMethod: 'credit' }) // 58.25
  await writeDebitNote(huda, teas, { [tea]: 2.3 })
  await huda.request('customers:record-payment', { customerId: noor, method: 'cash', amount: 30 }) // 28.25
  for (const movement of [
    { kind: 'deposit', amount: 30 },
    { kind: 'expense', amount: 23, taxAmount: 3, vatRecoveryBps: 10_000 },
    { kind: 'withdrawal', amount: 100 },
    { kind: 'adjustment', amount: -0.5 },
  ])
    await huda.request('cash:transact', { sessionId, ...movement })

  // the evening
  expect(await sami.request('shifts:end', { shiftId: samisShift, actualCash: 165 })).toMatchObject({
    salesCount: 3,
    salesTotal: 123,
    cashSales: 67, // 34.50 + 22.50 + 10.00
    expectedCash: 167,
    difference: -2,
  })
  // 200.00 − 24.55 gives 175.45. Refunds by card and on credit lower the sales total but not the
  // drawer, and Noor's 30.00 in cash aren't part of the expected amount either.
  expect(await huda.request('shifts:end', { shiftId: hudasShift, actualCash: 175.45 })).toMatchObject({
    salesCount: 0, // two sales and two debit notes, less four returns
    salesTotal: 14.5,
    cashSales: -24.55, // 2.30 − 9.60 − 17.25
    expectedCash: 175.45,
    difference: 0,
  })
  // 500.00 + 30.00 − 23.00 − 100.00 − 0.50 = 406.50: the session's own movements count, not the
  // sales in the drawers of the two shifts.
  expect(await huda.request('cash:close', { sessionId, actualBalance: 406 })).toMatchObject({
    expectedBalance: 406.5,
    difference: -0.5,
  })

  const { items } = await huda.request('sales:list-invoices', {})
  // The list comes newest first, hence the reversal. One counter numbers sales, returns and debit
  // notes alike. The two tea returns split the bargain's VAT of 3.76 into 1.25 and 2.51. Taken
  // alone, 19.20 would hold 2.50, but the parts have to add up to the whole.
  expect(
    items
      .toReversed()
      .map(sale => [sale.invoiceNumber, sale.subtotal, sale.discount, sale.tax, sale.total, sale.change]),
  ).toEqual([
    ['INV-000001', 34.5, 0, 4.5, 34.5, 15.5],
    ['INV-000002', 42.5, 0, 4.5, 42.5, 7.5],
    ['INV-000003', 46, 0, 6, 46, 0],
    ['INV-000004', 42.5, 6.5, 3.76, 36, 0],
    ['INV-000005', 28, 0, 3.65, 28, 0],
    ['INV-RET-000006', 11.5, 1.9, 1.25, 9.6, 0],
    ['INV-RET-000007', 23, 3.8, 2.51, 19.2, 0],
    ['INV-RET-000008', 17.25, 0, 2.25, 17.25, 0],
    ['INV-RET-000009', 11.5, 0, 1.5, 11.5, 0],
    ['INV-DN-000010', 5.75, 0, 0.75, 5.75, 0],
    ['INV-DN-000011', 2.3, 0, 0.3, 2.3, 0],
  ])

  const products = await Promise.all([tea, coffee, aspirin].map(id => huda.request('products:get', id)))
  // Tea: 20 − 3 − 4 − 3 + 1 + 2 + 1 = 14. The debit notes raise a price and move no goods.
  expect(products.map(product => product.quantityOnHand)).toEqual([14, 7, 3])
  // 14 × 6.00 + 7 × 5.00 + 3 × 4.00
  expect(await huda.request('inventory:valuation')).toMatchObject({ totalValuation: 131 })

  const statement = await huda.request('customers:statement', noor)
  // The first balance is 46.00 less the 10.00 that Noor paid at once.
  expect(statement.entries.map(entry => entry.balance)).toEqual([36, 64, 52.5, 58.25, 28.25])
  expect(statement.closingBalance).toBe(28.25)
  expect(await huda.request('customers:report')).toMatchObject({ totalOutstanding: 28.25 })

  const outbox = shop.db.select().from(syncEvents).orderBy(syncEvents.seq).all()
  // In the order of `seq`, the stock events of a sale come before the sale itself. Closed shifts
  // show the expected cash, 167.00 for Sami, and not the 165.00 that were counted.
  expect(outbox.map(describeEvent)).toEqual([
    ...['product created 20', 'product created 10', 'product created 5', 'customer created 0'],
    ...['cash_session opened', 'shift opened', 'shift opened'],
    ...['stock issued 17', 'sale completed 3450'],
    ...['stock issued 8', 'stock issued 4', 'sale completed 4250'],
    ...['stock issued 13', 'sale completed 4600'],
    ...['stock issued 10', 'stock issued 3', 'sale completed 3600'],
    ...['stock issued 6', 'sale completed 2800'],
    ...['stock received 11', 'sale returned 960'],
    ...['stock received 13', 'sale returned 1920'],
    ...['stock received 7', 'sale returned 1725'],
    ...['stock received 14', 'sale returned 1150'],
    ...['sale completed 575', 'sale completed 230', 'customer_payment created 2825'],
    ...[3000, 2300, 10_000, -50].map(cents => `cash_transaction created ${cents}`),
    ...['shift closed 16700', 'shift closed 17545', 'cash_session closed 40650'],
  ])
})

/** An event with the figure that matters most in its payload. */
function describeEvent({ entityType, operation, payloadJson }: typeof syncEvents.$inferSelect): string {
  // The first field that holds a number wins, so their order matters: a customer payment is shown
  // by the balance it leaves, 2825, and not by its amount. Testing the type rather than the truth
  // keeps a zero, as in `customer created 0`. An event without any of these fields ends after its
  // operation.
  const payload = JSON.parse(payloadJson)
  const figure = [
    'quantityOnHand',
    'totalCents',
    'balanceCents',
    'amountCents',
    'expectedCashCents',
    'expectedBalanceCents',
  ]
    .map(field => payload[field])
    .find(value => typeof value === 'number')
  return `${entityType} ${operation} ${figure ?? ''}`.trim()
}
