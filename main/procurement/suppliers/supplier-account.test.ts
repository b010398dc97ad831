/*
 * Tests the supplier's account from the outside: requests go through a test shop, and the checks
 * compare statement, history, card, purchase list and stored rows. They cover how payments and
 * returns are spread over purchases, which payments are refused, that a failed payment leaves no
 * trace, who may pay, and a statement read while the shop goes on buying. Most amounts are round
 * because tea costs 10, so a purchase of 10 stands for 100.
 */
import { eq, sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { auditLogs } from '#main/access/tables.ts'
import { findRow, insertRow } from '#main/runtime/index.ts'
import { allRows } from '#main/testing/all-rows.ts'
import { auditTrail } from '#main/testing/test-audit.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier, returnToSupplier } from '#main/testing/test-purchase.ts'
import { signInWith } from '#main/testing/test-role.ts'
import { openTestShop, type TestShopOptions } from '#main/testing/test-shop.ts'
import { supplierPayments } from '../tables.ts'
import { scriptedLedger } from '../test-ledger.ts'

/**
 * Expected for an amount of 0 as well as for one above the balance.
 */
const ABOVE_BALANCE = 'قيمة السداد تتجاوز رصيد المورد أو غير صالحة.'
const NOT_A_PURCHASE = 'اختر فاتورة مشتريات معتمدة لهذا المورد.'

/** A shop with one supplier, who sells tea at 10 riyals without VAT. */
async function openAccount(options?: TestShopOptions) {
  const shop = await openTestShop(options)
  const tea = await createProduct(shop)
  const supplierId = await createSupplier(shop, { profile: { vatStatus: 'unregistered' } })
  return {
    ...shop,
    tea,
    supplierId,
    buyTea: (quantity: number, paid = 0) =>
      buy(shop, supplierId, [{ productId: tea, quantity }], {
        payments: paid ? [{ method: 'cash', amount: paid }] : [],
      }),
    // The extra fields are spread last, so a test can replace the method or even the supplier.
    pay: (amount: number, fields: object = {}) =>
      shop.request('suppliers:record-payment', { supplierId, amount, method: 'transfer', ...fields }),
  }
}

test('purchases, returns and payments stand in the statement, the history and the card', async () => {
  // Time moves only through advance, which fixes both the order of the rows and the last
  // purchase's time below.
  using clock = testClock('2027-03-01T09:00:00.000Z')
  const shop = await openAccount()
  const { db, request, tea, supplierId } = shop
  expect(await request('suppliers:statement', supplierId)).toMatchObject({
    entries: [],
    totalDebits: 0,
    totalCredits: 0,
    closingBalance: 0,
  })

  const first = await shop.buyTea(10, 30)
  await clock.advance(1000)
  // 10.005 is rounded to 10.01, so the 70 still owed drops to 59.99. The reference loses its outer
  // spaces, as the statement shows.
  expect(await shop.pay(10.005, { reference: ' TR-1 ' })).toMatchObject({ id: supplierId, balance: 59.99 })
  // at the moment of that payment, so it is listed before it
  const second = await shop.buyTea(2)
  await clock.advance(1000)
  await shop.pay(5, { purchaseId: second.id, method: 'card', reference: '' })
  await clock.advance(1000)
  // This free purchase takes the number PUR-000003 and appears in the history, but has no row in
  // the statement.
  await buy(shop, supplierId, [{ productId: tea, unitPrice: 0 }])
  // Returning 8 of 10 takes 80 off a balance of 74.99, which leaves 5.01 in the shop's favour.
  await returnToSupplier(shop, first, { [tea]: 8 })

  const { entries, ...totals } = await request('suppliers:statement', supplierId)
  expect(
    entries.map(row => [row.kind, row.description, row.reference, row.debit, row.credit, row.balance]),
  ).toEqual([
    ['purchase', 'Purchase PUR-000001', 'PUR-000001', 100, 0, 100],
    ['payment', 'Payment (cash)', null, 0, 30, 70],
    ['purchase', 'Purchase PUR-000002', 'PUR-000002', 20, 0, 90],
    ['payment', 'Payment (transfer)', 'TR-1', 0, 10.01, 79.99],
    ['payment', 'Payment (card)', null, 0, 5, 74.99],
    ['return', 'Purchase return PUR-RET-000004', 'PUR-RET-000004', 0, 80, -5.01],
  ])
  expect(totals).toMatchObject({ totalDebits: 120, totalCredits: 125.01, closingBalance: -5.01 })

  const history = async (page: number) => {
    const { items, total } = await request('suppliers:purchase-history', { supplierId, page, pageSize: 3 })
    return [total, ...items.map(item => [item.invoiceNumber, item.total, item.amountPaid, item.balanceDue])]
  }
  // The second purchase is fully paid by 5 in its own name, 10.01 on account and 4.99 left over
  // from the first.
  expect(await history(1)).toEqual([
    4,
    ['PUR-RET-000004', 80, 0, -80],
    ['PUR-000003', 0, 0, 0],
    ['PUR-000002', 20, 20, 0],
  ])
  // 30 were paid for what is worth 20 after the return; 4.99 of the rest went into the second purchase
  expect(await history(2)).toEqual([4, ['PUR-000001', 100, 25.01, -5.01]])
  // The count includes the return and the free purchase.
  expect(await request('suppliers:get', supplierId)).toMatchObject({
    purchaseCount: 4,
    lastPurchaseAt: '2027-03-01T09:00:03.000Z',
    payablesAccount: null,
  })
  // The 30 in cash paid along with the first purchase is not recorded under this action.
  expect(auditTrail(db, eq(auditLogs.action, 'supplier.payment'))).toEqual([
    ['supplier.payment', 'Supplier', supplierId, { amountCents: 1001, purchaseId: null }],
    ['supplier.payment', 'Supplier', supplierId, { amountCents: 500, purchaseId: second.id }],
  ])
})

test('a payment is held to the balance and to what is left of its purchase; a refusal writes nothing', async () => {
  const shop = await openAccount()
  const { db, request, tea, pay } = shop
  // Of 100, 20 are paid and 50 returned, which leaves 30 on this purchase. The next one adds 10,
  // so the balance is 40, and the refused 30.01 and 40.01 each miss by a cent.
  const purchase = await shop.buyTea(10, 20)
  const returned = await returnToSupplier(shop, purchase, { [tea]: 5 })
  const second = await shop.buyTea(1)
  const disabledId = await createSupplier(shop)
  // A purchase from another supplier, to show that a payment cannot name it.
  const foreign = await buy(shop, disabledId, [{ productId: tea }])
  await request('suppliers:disable', disabledId)

  // Taken after the setup, so that a row written by any refused payment would show up as a
  // difference.
  const before = allRows(db)
  for (const [amount, fields, message] of [
    [0, {}, ABOVE_BALANCE],
    [40.01, {}, ABOVE_BALANCE],
    [30.01, { purchaseId: purchase.id }, 'قيمة السداد تتجاوز المتبقي بعد المرتجعات لهذه الفاتورة.'],
    [1, { purchaseId: returned.id }, NOT_A_PURCHASE],
    [1, { purchaseId: foreign.id }, NOT_A_PURCHASE],
    [1, { purchaseId: 'nothing' }, NOT_A_PURCHASE],
    [1, { supplierId: disabledId }, 'المورد غير موجود أو موقوف.'],
    [1, { supplierId: 'nobody' }, 'المورد غير موجود أو موقوف.'],
  ] as const)
    await expect(pay(amount, fields)).rejects.toThrow(message)
  expect(allRows(db)).toEqual(before)

  expect(await pay(30, { purchaseId: purchase.id })).toMatchObject({ balance: 10 })
  expect(await pay(10)).toMatchObject({ balance: 0 })
  // With nothing owed, the balance is what refuses the payment, even though a purchase is named.
  await expect(pay(1, { purchaseId: second.id })).rejects.toThrow(ABOVE_BALANCE)
})

test('what is paid on account settles the oldest purchases, wherever they are shown', async () => {
  const shop = await openAccount()
  const { request, tea, pay, supplierId } = shop
  // The purchases are awaited one by one, because their order decides which is settled first.
  const [first, second, third] = [await shop.buyTea(10), await shop.buyTea(5), await shop.buyTea(4)]
  /** Paid and due of each, oldest first. */
  async function shown() {
    // List and history come newest first, hence the reversal. Both, and the single read of the
    // first purchase, must agree on the same figures.
    const { items } = await request('purchases:list', { kind: 'purchase' })
    const figures = items.map(({ amountPaid, balanceDue }) => [amountPaid, balanceDue]).reverse()
    const history = await request('suppliers:purchase-history', { supplierId })
    const purchases = history.items.filter(({ kind }) => kind === 'purchase')
    expect(purchases.map(({ amountPaid, balanceDue }) => [amountPaid, balanceDue]).reverse()).toEqual(figures)
    const { amountPaid, balanceDue } = await request('purchases:get', first.id)
    expect([amountPaid, balanceDue]).toEqual(figures[0])
    return figures
  }
  await pay(30, { purchaseId: second.id })
  // Of these 110, 100 settle the first purchase and 10 go to the second, which already has 30 of
  // its own. The third gets nothing.
  await pay(110)
  expect(await shown()).toEqual([
    [100, 0],
    [40, 10],
    [0, 40],
  ])
  // The supplier is still owed 50, but this purchase is settled, so its own limit refuses the
  // payment.
  await expect(pay(1, { purchaseId: first.id })).rejects.toThrow('تتجاوز المتبقي')
  await expect(pay(10.01, { purchaseId: second.id })).rejects.toThrow('تتجاوز المتبقي')

  // what was paid for the returned tea goes into the next purchases too
  await returnToSupplier(shop, first, { [tea]: 2 })
  // The return frees 20 of the first purchase's 100: 10 close the second and 10 go to the third.
  expect(await shown()).toEqual([
    [80, 0],
    [50, 0],
    [10, 30],
  ])
  expect(await pay(30, { purchaseId: third.id })).toMatchObject({ balance: 0 })
  expect(await shown()).toEqual([
    [80, 0],
    [50, 0],
    [40, 0],
  ])
  // 80, 50 and 40 make 170: the 20 that moved on count once.
  expect(await request('purchases:report')).toMatchObject({ totalPaid: 170, totalOutstanding: 0 })
})

test('a payment, its posting and its audit record stand or fall together', async () => {
  const posted: unknown[] = []
  const payablesAccount = { code: '2101', name: 'الموردون' }
  const ledger = scriptedLedger({
    payablesAccount: () => payablesAccount,
    postSupplierPaymentTx(tx, paymentId) {
      // The row is found through the transaction, so the payment must already be inserted when the
      // ledger posts it.
      const { method, amountCents } = findRow(tx, supplierPayments, paymentId) ?? {}
      if (method === 'card') throw new Error('The chart has no account for cards')
      posted.push(amountCents)
    },
  })
  const shop = await openAccount({ ledger })
  const { db, pay } = shop
  const { id: purchaseId } = await shop.buyTea(10)
  await pay(7)
  expect(posted).toEqual([700])
  expect(await shop.request('suppliers:get', shop.supplierId)).toMatchObject({ payablesAccount })

  const before = allRows(db)
  // The ledger's failure has to undo the payment row that was written before it.
  await expect(pay(1, { purchaseId, method: 'card' })).rejects.toMatchObject({ code: 'DATABASE_UNAVAILABLE' })
  // The trigger makes the audit insert fail, which tests the other way a payment can break off. It
  // stays in place for the rest of this test.
  db.execute(`CREATE TEMP TRIGGER "full" BEFORE INSERT ON "AuditLog" BEGIN SELECT raise(ABORT, 'full'); END`)
  await expect(pay(1, { purchaseId })).rejects.toThrow()
  expect(allRows(db)).toEqual(before)
})

test.each([
  ['suppliers.pay', 'suppliers:record-payment', 'purchases:record-payment'],
  ['purchases.pay', 'purchases:record-payment', 'suppliers:record-payment'],
] as const)('"%s" alone pays through %s', async (permission, own, other) => {
  const shop = await openAccount()
  await shop.buyTea(1)
  // The purchase is made before this sign-in, as the new user holds just the one permission.
  await signInWith(shop, permission)
  const payment = { supplierId: shop.supplierId, method: 'cash', amount: 4 }
  await expect(shop.request(other, payment)).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })
  expect(await shop.request(own, payment)).toMatchObject({ balance: 6 })
})

test('a long statement lets a purchase through while it is read, and still adds up', async () => {
  using _clock = testClock()
  const shop = await openAccount()
  const { db, supplierId } = shop
  await shop.buyTea(10)
  db.transaction(tx => {
    // The rows go straight into the table to make the statement long, bypassing the service; the
    // balance is therefore lowered by hand below.
    for (let count = 0; count < 2500; count++)
      insertRow(tx, supplierPayments, { supplierId, method: 'cash', amountCents: 1 })
    tx.run(sql`UPDATE "Supplier" SET "balanceCents" = "balanceCents" - 2500`)
  })
  // The statement is requested first, and the purchase is made while it is still being read.
  const [{ entries, closingBalance }] = await Promise.all([
    shop.request('suppliers:statement', supplierId),
    shop.buyTea(1),
  ])
  // Two purchases and 2500 payments make 2502 rows, and 100 − 25 + 10 is 85. The purchase made
  // meanwhile must be in both the rows and the closing balance.
  expect([entries.length, entries.at(-1)?.balance, closingBalance]).toEqual([2502, 85, 85])
})
