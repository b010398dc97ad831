/*
 * Runs returns and debit notes against a real test register and looks at all they touch: the note,
 * stock, balances, shift sums, events and audit records. Sales and notes share one run of numbers,
 * which is why the first note after a sale ends in 000002. Several tests compare all rows before
 * and after, to tell a refusal, which leaves nothing, from a failed write, which leaves a gap in
 * the numbers.
 */
import { expect, test } from 'vitest'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import { balanceOf } from '#main/catalog/index.ts'
import { allRows } from '#main/testing/all-rows.ts'
import { onAccount, returnGoods, sell, startShift, writeDebitNote } from '#main/testing/test-sale.ts'
import {
  addCustomer,
  addOption,
  BUYER_VAT_NUMBER,
  insertTicket,
  lastAudit,
  openTestRegister,
  saleEvents,
} from '../test-register.ts'

test('a return copies its sale, puts the goods back and is handed to e-invoicing, which it does not wait for', async () => {
  const handedOff: string[] = []
  const shop = await openTestRegister({
    // The push returns the new length: 1 for the sale, which finishes at once, and 2 for the note,
    // whose promise never settles. If the return waited for the hand-off, the test would hang.
    processSaleForZatca: async id => handedOff.push(id) > 1 && new Promise(() => {}),
  })
  const { db, owner, tea, bread } = shop
  const { optionId } = await addOption(shop, { name: 'Mint', price: 1.15 })
  const customerId = await addCustomer(shop, { vatNumber: BUYER_VAT_NUMBER })
  const cart = [{ productId: tea, quantity: 3, modifiers: [{ optionId, quantity: 2 }] }, { productId: bread }]
  // Three teas at 11.50 + 2 × 1.15 = 13.80 make 41.40, and the bread adds 5.75, so 47.15 is owed.
  const sale = await sell(shop, cart, onAccount(customerId, 47.15))
  const shiftId = await startShift(shop)
  // A product withdrawn after the sale can still be returned.
  await shop.request('products:disable', tea)

  // Tea is named twice on purpose: the note must merge both into one line of 2. That gives 2 ×
  // 13.80 + 5.75 = 33.35, with 4.35 of VAT.
  const lines = [tea, bread, tea].map(productId => ({ productId, quantity: 1 }))
  const note = await returnGoods(
    shop,
    sale,
    {},
    { lines, reason: ' Cold ', notes: 'Sorry', refundAmount: 33.35 },
  )
  expect(note).toMatchObject({
    invoiceNumber: 'INV-RET-000002',
    kind: 'return',
    saleType: 'credit',
    originalSaleId: sale.id,
    invoiceKind: 'standard',
    templateLayout: sale.templateLayout,
    customer: sale.customer,
    subtotal: 33.35,
    discount: 0,
    tax: 4.35,
    total: 33.35,
    amountPaid: 33.35,
    change: 0,
    returnReason: 'Cold',
    notes: 'Sorry',
    lines: [
      { productName: 'Bread', quantity: 1, unitPrice: 5.75 },
      { quantity: 2, unitPrice: 13.8, modifiers: [{ optionId, name: 'Mint', quantity: 2, unitPrice: 1.15 }] },
    ],
    payments: [{ method: 'cash', amount: 33.35, reference: 'Cold' }],
  })
  expect(handedOff).toEqual([sale.id, note.id])
  // The refund was in cash, so the debt stays as it was although the sale was on credit.
  expect(await shop.request('customers:get', customerId)).toMatchObject({ balance: 47.15 })
  // Stock starts at 10: tea goes to 7 with the sale and back to 9, bread to 9 and back to 10. The
  // events of the goods come before that of the note.
  const movement = { type: 'sale_return', referenceType: 'Sale', referenceId: note.id, actorUserId: owner.id }
  expect(saleEvents(db).slice(-3)).toMatchObject([
    { kind: 'stock received', payload: { ...movement, productId: tea, quantityDelta: 2, quantityOnHand: 9 } },
    { kind: 'stock received', payload: { ...movement, productId: bread, quantityOnHand: 10 } },
    { kind: 'sale returned', entityId: note.id, payload: { shiftId, totalCents: 3335 } },
  ])
  expect(lastAudit(db, 1)).toMatchObject([
    {
      action: 'sale.return',
      entity: 'Sale',
      entityId: note.id,
      actorUserId: owner.id,
      newValue: { originalSaleId: sale.id, totalCents: 3335, reason: 'Cold' },
    },
  ])
})

test('a debit note keeps the VAT of a product’s last line, passes the credit limit and moves no stock', async () => {
  const shop = await openTestRegister()
  const { db, tea, bread } = shop
  // A limit of 1 would refuse any of these amounts on a credit sale, so the balance of 25.50
  // further down shows that the note ignores it.
  const customerId = await addCustomer(shop, { creditLimit: 1 })
  const exempt = { taxCategory: 'E', taxExemptionCode: 'VATEX-SA-29' } as const
  // Bread is sold twice, first with VAT and then exempt. The note can name just the product, so
  // the last of its lines decides and the 4.00 carries no VAT.
  const cart = [{ productId: tea }, { productId: bread }, { productId: bread, ...exempt }]
  const sale = await sell(shop, cart, { customerId })

  // Unlike the lines of a return, the two for tea stay apart. Each is rounded by itself: 1.50 +
  // 1.30 = 2.80 of VAT.
  const lines = [
    { productId: tea, amount: 11.5 },
    { productId: bread, amount: 4 },
    { productId: tea, amount: 10 },
  ]
  const note = await writeDebitNote(shop, sale, {}, { lines, paymentMethod: 'credit', reason: 'Delivery' })
  expect(note).toMatchObject({
    invoiceNumber: 'INV-DN-000002',
    kind: 'debit',
    saleType: 'credit',
    originalSaleId: sale.id,
    subtotal: 25.5,
    discount: 0,
    tax: 2.8,
    total: 25.5,
    amountPaid: 25.5,
    customer: sale.customer,
    lines: [
      { ...exempt, quantity: 1, unitPrice: 4, taxRate: 0, tax: 0, lineTotal: 4 },
      { taxCategory: 'S', taxExemptionCode: null, taxRate: 15, tax: 1.5, lineTotal: 11.5 },
      { tax: 1.3, lineTotal: 10 },
    ],
    payments: [{ method: 'credit', amount: 25.5, reference: 'Delivery' }],
  })
  expect(await shop.request('customers:get', customerId)).toMatchObject({ balance: 25.5 })
  // Nine is what the sale left of ten; the note sends out no goods.
  expect(balanceOf(db, tea)).toBe(9)
  expect(saleEvents(db).at(-1)).toMatchObject({
    kind: 'sale completed',
    payload: { id: note.id, kind: 'debit' },
  })
  expect(lastAudit(db, 1)).toMatchObject([{ action: 'sale.debit_note', newValue: { totalCents: 2550 } }])
  // the note changes neither what can be returned nor its refund
  expect(await returnGoods(shop, sale, { [tea]: 1 })).toMatchObject({ total: 11.5 })
})

test('a refused note writes nothing and uses no number', async () => {
  const shop = await openTestRegister()
  const { db, tea, bread } = shop
  const customerId = await addCustomer(shop)
  const cashSale = await sell(shop, [{ productId: tea, quantity: 3 }], { customerId })
  const anonymous = await sell(shop, [{ productId: tea }])
  const creditSale = await sell(shop, [{ productId: tea, quantity: 2 }], onAccount(customerId, 11.5, 11.5))
  // Leaves one of the three teas to return, so a request for two must fail while a request for one
  // gets as far as the rules about money.
  const creditNote = await returnGoods(shop, cashSale, { [tea]: 2 })
  const debitNote = await writeDebitNote(shop, cashSale, { [tea]: 1 })
  const one = { [tea]: 1 }
  // Names the method for both kinds of request, since a return and a debit note call that field
  // differently.
  const toAccount = { refundMethod: 'credit', paymentMethod: 'credit' }

  // Each request is wrapped in a function, so that none runs before the rows have been recorded.
  // Some amounts lie right at an edge: 0.004 rounds to zero cents, and 11.51 and 11.49 are one
  // cent off the total. Two teas of the credit sale are worth 23.00, but the customer owes just
  // 11.50.
  const refusals: [message: string, request: () => Promise<unknown>][] = [
    [
      'Return line must reference the original sale.',
      () => returnGoods(shop, cashSale, { ...one, [bread]: 1 }),
    ],
    ['Return quantity exceeds remaining quantity for Tea.', () => returnGoods(shop, cashSale, { [tea]: 2 })],
    ['Refund amount must be greater than zero.', () => returnGoods(shop, cashSale, one, { refundAmount: 0 })],
    [
      'Refund amount exceeds the return total.',
      () => returnGoods(shop, cashSale, one, { refundAmount: 11.51 }),
    ],
    ['يجب أن يطابق المبلغ', () => returnGoods(shop, cashSale, one, { refundAmount: 11.49 })],
    [
      'Credit refunds require a credit sale with a customer.',
      () => returnGoods(shop, cashSale, one, toAccount),
    ],
    [saleMessages.refundAboveBalance.en, () => returnGoods(shop, creditSale, { [tea]: 2 }, toAccount)],
    [
      'Debit note line must reference the original sale.',
      () => writeDebitNote(shop, cashSale, { [bread]: 1 }),
    ],
    ['Debit note amount must be greater than zero.', () => writeDebitNote(shop, cashSale, { [tea]: 0.004 })],
    ['needs the customer of the original invoice.', () => writeDebitNote(shop, anonymous, one, toAccount)],
  ]
  // Neither an open nor a cancelled ticket is a completed sale, and a note can't be corrected by
  // another note.
  const tickets = [insertTicket(shop), insertTicket(shop, { status: 'cancelled' })]
  for (const id of ['unknown', creditNote.id, debitNote.id, ...tickets])
    refusals.push(
      ['Returns can only be created from completed sales.', () => returnGoods(shop, { id }, one)],
      ['Debit notes can only be issued on completed sales.', () => writeDebitNote(shop, { id }, one)],
    )
  const before = allRows(db)
  for (const [message, request] of refusals) await expect(request()).rejects.toThrow(message)
  // The rows include the invoice sequence, so equality also proves that no number was used.
  expect(allRows(db)).toEqual(before)

  // The same refund to the account works for one tea: 11.50 is exactly what is owed, and the
  // balance ends at zero.
  await returnGoods(shop, creditSale, one, toAccount)
  expect(await shop.request('customers:get', customerId)).toMatchObject({ balance: 0 })
})

test('of a partly paid sale, only what the customer doesn’t owe is handed back', async () => {
  const shop = await openTestRegister()
  const { db, tea, request } = shop
  await startShift(shop)
  const customerId = await addCustomer(shop)
  const cart = [{ productId: tea, quantity: 3 }]
  // This other debt of 34.50 must stay untouched. A refund that looked at the customer's whole
  // balance instead of the sale's own debt would put everything on the account.
  await sell(shop, cart, onAccount(customerId, 34.5))
  const sale = await sell(shop, cart, onAccount(customerId, 21.5, 13))
  const takeBack = (quantity: number) =>
    returnGoods(shop, sale, { [tea]: quantity }, { refundMethod: 'cash', owedFirst: true })

  // Of the 21.50 owed for this sale, the first tea settles 11.50 and leaves 10.00. The next two
  // are worth 23.00, so 10.00 settles the rest and 13.00, the amount once paid, goes back in cash.
  expect(await takeBack(1)).toMatchObject({ payments: [{ method: 'credit', amount: 11.5 }] })
  expect(await takeBack(2)).toMatchObject({
    total: 23,
    payments: [
      { method: 'cash', amount: 13, reference: 'Not needed' },
      { method: 'credit', amount: 10, reference: 'Not needed' },
    ],
  })
  expect(await request('customers:get', customerId)).toMatchObject({ balance: 34.5 })
  // The 13.00 taken and the 13.00 handed back cancel out. Sales of 34.50 twice less returns of
  // 11.50 and 23.00 leave 34.50.
  expect(await request('shifts:current')).toMatchObject({ currentShift: { cashSales: 0, salesTotal: 34.5 } })
  expect(saleEvents(db).at(-1)?.payload.payments).toEqual([
    { method: 'cash', amountCents: 1300 },
    { method: 'credit', amountCents: 1000 },
  ])
})

test('whoever may return goods but not manage sales needs a shift', async () => {
  const shop = await openTestRegister()
  const sale = await sell(shop, [{ productId: shop.tea }])
  // The owner could sell without a shift, so the missing permission to manage sales is what makes
  // the difference here.
  const clerk = { ...shop.owner, permissions: ['sales.return' as const] }
  const note = {
    originalSaleId: sale.id,
    reason: 'Cold',
    refundMethod: 'cash',
    paymentMethod: 'cash',
  } as const
  // Carries a quantity for the return and an amount for the debit note, so that one object serves
  // both. The service is called directly and throws at once, hence toThrow on a function and not a
  // rejected promise.
  const lines = [{ productId: shop.tea, quantity: 1, amount: 1 }]
  for (const operation of ['createReturn', 'createDebitNote'] as const)
    expect(() => shop.sales.corrections[operation]({ ...note, lines }, clerk)).toThrow(
      'An active shift is required before performing sales.',
    )
})

test('of two returns of the last unit at once, one is refused', async () => {
  const shop = await openTestRegister()
  const sale = await sell(shop, [{ productId: shop.tea }])
  // Both requests start before either is awaited. Whichever wins, the outcomes are sorted, and the
  // stock of 10 shows that the unit came back once.
  const outcomes = await Promise.allSettled([1, 2].map(() => returnGoods(shop, sale, { [shop.tea]: 1 })))
  expect(outcomes.map(({ status }) => status).sort()).toEqual(['fulfilled', 'rejected'])
  expect(balanceOf(shop.db, shop.tea)).toBe(10)
})

test('a note whose audit record can’t be written leaves nothing but a gap in the numbers', async () => {
  const shop = await openTestRegister()
  const { db, tea } = shop
  const sale = await sell(shop, [{ productId: tea }], onAccount(await addCustomer(shop), 11.5))
  const before = allRows(db)
  // Makes the insertion of any audit record fail, at a point where the number has been taken
  // already.
  db.execute(`CREATE TRIGGER "full" BEFORE INSERT ON "AuditLog" BEGIN SELECT raise(ABORT, 'disk full'); END`)
  await expect(returnGoods(shop, sale, { [tea]: 1 }, { refundMethod: 'credit' })).rejects.toThrow(
    'not be completed',
  )
  db.execute('DROP TRIGGER "full"')
  // Everything but the sequence is as before, so the note, its stock movement and the change of
  // balance were undone together. Number 2 is lost, and the next note gets 3.
  expect(allRows(db)).toEqual({ ...before, InvoiceSequence: expect.anything() })
  expect(await returnGoods(shop, sale, { [tea]: 1 })).toMatchObject({ invoiceNumber: 'INV-RET-000003' })
})

test('sales to return are found by number or customer, but not by cashier', async () => {
  const shop = await openTestRegister()
  const cart = [{ productId: shop.tea }]
  const noors = await sell(shop, cart, { customerId: await addCustomer(shop) })
  // Takes number 2, so the second sale is 3. The sale returned in full must still be found, but
  // the return itself must not be listed.
  await returnGoods(shop, noors, { [shop.tea]: 1 })
  await sell(shop, cart)
  const numbers = async (search: string, limit = 25) =>
    (await shop.sales.corrections.searchReturnable({ search, limit })).map(sale => sale.invoiceNumber)
  expect(await numbers('')).toEqual(['INV-000003', 'INV-000001'])
  // Lower case finds the upper-case number, and a limit of one keeps the newest sale.
  expect(await numbers('inv-', 1)).toEqual(['INV-000003'])
  expect(await numbers('noo')).toEqual(['INV-000001'])
  expect(await numbers('owner')).toEqual([])
})
