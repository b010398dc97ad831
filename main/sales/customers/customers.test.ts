/*
 * Drives the customer requests through a test register and checks answers, audit records, outbox
 * events and stored rows. Each test opens its own register, so balances and invoice numbers start
 * afresh. Debts come from sales put on account with `onAccount`, whose amounts are the part owed
 * and, where given, the part paid at once. Tests of refused or failed changes compare `allRows`
 * before and after, which shows that no table kept a trace.
 */
import { like } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { syncEvents } from '#main/runtime/sync-outbox/tables.ts'
import { allRows } from '#main/testing/all-rows.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { onAccount, returnGoods, sell, writeDebitNote } from '#main/testing/test-sale.ts'
import { insertDocuments, minute } from '../test-documents.ts'
import {
  addCustomer,
  BUYER_VAT_NUMBER,
  insertTicket,
  lastAudit,
  openTestRegister,
  type TestRegister,
} from '../test-register.ts'

/**
 * The pattern also catches `customer_payment`, and ordering by `seq` gives the events as they were
 * written.
 */
const customerEvents = ({ db }: TestRegister) =>
  db
    .select()
    .from(syncEvents)
    .where(like(syncEvents.entityType, 'customer%'))
    .orderBy(syncEvents.seq)
    .all()
    .map(({ entityType, operation, payloadJson }) => [`${entityType} ${operation}`, JSON.parse(payloadJson)])

const pay = ({ request }: TestRegister, customerId: string, amount: number, fields: object = {}) =>
  request('customers:record-payment', { customerId, amount, method: 'cash', ...fields })

test('an update changes only what it carries, and every change is audited and announced once', async () => {
  const shop = await openTestRegister()
  const { request } = shop
  const details = { phone: '0501', vatNumber: BUYER_VAT_NUMBER, street: 'King Road', city: 'Jeddah' }
  // The name is trimmed, and a district of blanks alone ends up as null.
  const created = await request('customers:create', { name: ' Noor ', ...details, district: ' ' })
  const { id } = created
  expect(created).toMatchObject({ name: 'Noor', ...details, district: null, creditLimit: 0, balance: 0 })
  expect(await request('customers:update', { customerId: id, creditLimit: 50.5 })).toEqual({
    ...created,
    creditLimit: 50.5,
  })
  // Both null and an empty text clear a field, while the city and the limit, which aren't sent,
  // stay.
  expect(
    await request('customers:update', {
      customerId: id,
      name: 'Nour',
      phone: null,
      vatNumber: '',
      street: '',
    }),
  ).toEqual({ ...created, name: 'Nour', creditLimit: 50.5, phone: null, vatNumber: null, street: null })
  // The second disabling finds the customer already disabled and must leave no record.
  for (const channel of ['customers:disable', 'customers:disable', 'customers:enable'] as const)
    expect(await request(channel, id)).toMatchObject({ isActive: channel === 'customers:enable' })

  // Six requests, five records: had the repeated disabling been audited, the creation would have
  // dropped out of the last five.
  expect(lastAudit(shop.db, 5).map(({ action, entityId, newValue }) => [action, entityId, newValue])).toEqual(
    [
      ['customer.create', id, { name: 'Noor' }],
      ['customer.update', id, { name: 'Noor', creditLimitCents: 5050 }],
      ['customer.update', id, { name: 'Nour', creditLimitCents: 5050 }],
      ['customer.disable', id, null],
      ['customer.enable', id, null],
    ],
  )
  const first = {
    id,
    name: 'Noor',
    phone: '0501',
    vatNumber: BUYER_VAT_NUMBER,
    balanceCents: 0,
    isActive: true,
  }
  const last = { ...first, name: 'Nour', phone: null, vatNumber: null, creditLimitCents: 5050 }
  expect(customerEvents(shop)).toEqual([
    ['customer created', { ...first, creditLimitCents: 0 }],
    ['customer updated', { ...first, creditLimitCents: 5050 }],
    ['customer updated', last],
    ['customer updated', { ...last, isActive: false }],
    ['customer updated', last],
  ])
})

test('the list puts active customers first, and the report leaves the debts of the others out', async () => {
  const shop = await openTestRegister()
  const { request } = shop
  // With no customers the debt must be 0, not null.
  expect(await request('customers:report')).toMatchObject({ customerCount: 0, totalOutstanding: 0 })
  await addCustomer(shop, { name: 'Zaid', phone: '0555' })
  const [huda, badr] = [
    await addCustomer(shop, { name: 'هدى' }),
    await addCustomer(shop, { name: 'badr 5%' }),
  ]
  // Both owe 11.5 before one is disabled, so the report has a debt to leave out. Zaid owes
  // nothing.
  for (const id of [huda, badr]) await sell(shop, [{ productId: shop.tea }], onAccount(id, 11.5))
  await request('customers:disable', huda)

  // Without a status only active customers are listed. The Arabic search ends in a different form
  // of the last letter than the stored name and still finds it. In `5%` the percent sign is
  // literal; as a wildcard it would also match the phone 0555.
  for (const [query, names] of [
    [{}, ['badr 5%', 'Zaid']],
    [{ status: 'all' }, ['badr 5%', 'Zaid', 'هدى']],
    [{ status: 'disabled', search: 'هدي' }, ['هدى']],
    [{ search: '055' }, ['Zaid']],
    [{ search: '5%' }, ['badr 5%']],
  ])
    expect((await request('customers:list', query)).map(({ name }) => name)).toEqual(names)
  // Two of the three are active and one of those owes money: 11.5, not the 23 of both debts.
  expect(await request('customers:report')).toEqual({
    customerCount: 3,
    activeCount: 2,
    customersWithBalance: 1,
    totalOutstanding: 11.5,
  })
})

test('a payment lowers the balance, at most to zero, and only for a sale of that customer', async () => {
  using _clock = testClock('2027-03-01T09:00:00.000Z')
  const shop = await openTestRegister()
  const customerId = await addCustomer(shop)
  const { id: saleId } = await sell(shop, [{ productId: shop.tea }], onAccount(customerId, 11.5))
  const othersSale = await sell(shop, [{ productId: shop.tea }], { customerId: await addCustomer(shop) })
  const ticket = insertTicket(shop, { customerId })
  // A disabled customer can still pay off a debt, so the payments below are judged by their own
  // rules.
  await shop.request('customers:disable', customerId)

  const before = allRows(shop.db)
  await expect(pay(shop, 'unknown', 1)).rejects.toThrow('The requested customer was not found.')
  // 0.004 rounds to 0 cents, so it is refused although the number itself is above zero.
  await expect(pay(shop, customerId, 0.004)).rejects.toThrow('Payment amount must be greater than zero.')
  // One cent more than the 11.5 owed.
  await expect(pay(shop, customerId, 11.51)).rejects.toThrow('Payment amount exceeds customer balance.')
  // An unknown sale, another customer's sale and this customer's own unfinished ticket get the
  // same refusal, so the answer doesn't tell them apart.
  for (const saleId of ['unknown', othersSale.id, ticket])
    await expect(pay(shop, customerId, 1, { saleId })).rejects.toMatchObject({
      code: 'AUTH_NOT_FOUND',
      message: 'The selected sale was not found for this customer.',
    })
  expect(allRows(shop.db)).toEqual(before)

  const transfer = { saleId, method: 'transfer', reference: 'TR-7' }
  // 1150 cents less 150 leaves 1000, which the answer shows as 10 and the event as `balanceCents`.
  expect(await pay(shop, customerId, 1.5, transfer)).toMatchObject({ balance: 10 })
  expect(lastAudit(shop.db, 1)).toMatchObject([
    { action: 'customer.payment', entityId: customerId, newValue: { amountCents: 150, saleId } },
  ])
  expect(customerEvents(shop).at(-1)).toEqual([
    'customer_payment created',
    {
      id: expect.any(String),
      customerId,
      ...transfer,
      amountCents: 150,
      balanceCents: 1000,
      createdAt: '2027-03-01T09:00:00.000Z',
    },
  ])
  // Each payment alone would fit the remaining 10. The first brings the balance to 0, and the
  // second must be measured against that, not against the balance at the time of sending.
  const twice = await Promise.allSettled([pay(shop, customerId, 10), pay(shop, customerId, 10)])
  expect(twice).toMatchObject([{ value: { balance: 0 } }, { status: 'rejected' }])
})

test('a change whose outbox event can’t be written leaves nothing behind', async () => {
  const shop = await openTestRegister()
  const { db, request } = shop
  const customerId = await addCustomer(shop)
  await sell(shop, [{ productId: shop.tea }], onAccount(customerId, 11.5))
  const before = allRows(db)
  // The event is inserted after the customer's row and the audit record, so failing there shows
  // that the transaction takes back what was already written.
  db.execute(`CREATE TRIGGER "full" BEFORE INSERT ON "SyncEvent" BEGIN SELECT raise(ABORT, 'disk full'); END`)
  // Functions, not promises, so that each change starts after the one before it has failed.
  for (const change of [
    () => addCustomer(shop),
    () => request('customers:update', { customerId, name: 'Nour' }),
    () => request('customers:disable', customerId),
    () => pay(shop, customerId, 1),
  ])
    await expect(change()).rejects.toThrow('not be completed')
  expect(allRows(db)).toEqual(before)
})

test('history and statement show what each document left on the account', async () => {
  using clock = testClock('2027-03-01T09:00:00.000Z')
  const shop = await openTestRegister()
  const { request, tea } = shop
  const customerId = await addCustomer(shop)
  expect(await request('customers:get', customerId)).toMatchObject({ saleCount: 0, lastSaleAt: null })
  // 23 in total, of which 20 goes on the account and 3 is paid at once.
  const sale = await sell(shop, [{ productId: tea, quantity: 2 }], onAccount(customerId, 20, 3))
  // Overpaid in cash, so it adds nothing to the debt: it shows in the history with 0 due and is
  // absent from the statement.
  await sell(shop, [{ productId: tea }], { customerId, payments: [{ method: 'cash', amount: 50 }] })
  // What follows shares the moment 09:01, so its order can't come from the date alone.
  await clock.advance(60_000)
  await pay(shop, customerId, 0.1, { reference: 'R1' })
  await sell(shop, [{ productId: tea }], onAccount(customerId, 0.2, 11.3))
  await returnGoods(shop, sale, { [tea]: 1 }, { refundMethod: 'credit' })
  await writeDebitNote(shop, sale, { [tea]: 2 }, { paymentMethod: 'credit' })
  // A ticket isn't completed, so it must stay out of the count, the history and the statement.
  insertTicket(shop, { customerId, saleType: 'credit' })

  expect(await request('customers:get', customerId)).toMatchObject({
    saleCount: 5,
    lastSaleAt: '2027-03-01T09:01:00.000Z',
  })
  // The return lowered the debt by 11.5, but its balance due is shown as 0, never below. Documents
  // of the same moment are listed by descending `seq`.
  expect(await request('customers:sales-history', { customerId, pageSize: 3 })).toMatchObject({
    total: 5,
    items: [
      { invoiceNumber: 'INV-DN-000005', balanceDue: 2 },
      { invoiceNumber: 'INV-RET-000004', balanceDue: 0 },
      { invoiceNumber: 'INV-000003', balanceDue: 0.2 },
    ],
  })
  expect(
    (await request('customers:sales-history', { customerId, pageSize: 3, page: 2 })).items,
  ).toMatchObject([
    { saleType: 'cash', total: 11.5, amountPaid: 50, balanceDue: 0 },
    { id: sale.id, total: 23, amountPaid: 23, balanceDue: 20 },
  ])
  // The balance runs 20, 20.2, 8.7, 10.7, 10.6, and the totals agree: 22.2 - 11.6 = 10.6.
  expect(await request('customers:statement', customerId)).toMatchObject({
    entries: [
      { id: sale.id, kind: 'sale', description: 'Credit sale INV-000001', debit: 20, credit: 0, balance: 20 },
      { reference: 'INV-000003', debit: 0.2, balance: 20.2 },
      { kind: 'return', description: 'Sale return INV-RET-000004', credit: 11.5, balance: 8.7 },
      { kind: 'debit', description: 'Debit note INV-DN-000005', debit: 2, balance: 10.7 },
      // of one moment, documents come before payments
      { kind: 'payment', reference: 'R1', description: 'Payment (cash)', credit: 0.1, balance: 10.6 },
    ],
    totalDebits: 22.2,
    totalCredits: 11.6,
    closingBalance: 10.6,
  })
})

test('a long statement lets a sale through meanwhile, and agrees with the balance that it leaves', async () => {
  const shop = await openTestRegister()
  const customerId = await addCustomer(shop)
  // Enough for three slices of at most 1000. Seven documents share a minute, so the slices end
  // inside such a group (indexes 994 to 1000 have the same date), and `seq` is needed to neither
  // skip nor repeat one.
  const old = insertDocuments(shop, 2500, index => ({
    customerId,
    saleType: 'credit',
    completedAt: minute(Math.floor(index / 7)),
  }))
  // Not awaited, so that the sale below is made while the statement pauses between slices.
  const reading = shop.request('customers:statement', customerId)
  const sale = await sell(shop, [{ productId: shop.tea }], onAccount(customerId, 11.5))
  const statement = await reading
  expect(statement.entries.map(({ id }) => id)).toEqual([...old, sale.id])
  // The inserted documents add 250 to the debits and the sale 11.5. They bypass the stored
  // balance, which therefore holds the sale alone, and the closing balance is that stored one.
  expect(statement).toMatchObject({ totalDebits: 261.5, closingBalance: 11.5 })
})

test('a cashier may look customers up, and nothing more', async () => {
  const shop = await openTestRegister()
  const customerId = await addCustomer(shop)
  await shop.signIn('sami')
  expect(await shop.request('customers:list', {})).toHaveLength(1)
  // The payment would also fail for want of a debt, so the code `AUTH_FORBIDDEN` shows that the
  // permission is checked before the service runs.
  for (const change of [
    () => addCustomer(shop),
    () => shop.request('customers:update', { customerId, creditLimit: 1 }),
    () => shop.request('customers:disable', customerId),
    () => shop.request('customers:enable', customerId),
    () => pay(shop, customerId, 1),
  ])
    await expect(change()).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })
})
