/*
 * Tests shifts through the shop's requests, as whoever signed in last. Most cases sell through the
 * register, while the tables of tenders and the very long shift write their documents straight
 * into the database. They cover the figures of open and closed shifts, the audit and sync trail,
 * the choice of a shift for a sale, and who may start or end one.
 */
import { setImmediate } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { findRow, insertRow, newId } from '#main/runtime/index.ts'
import { payments, sales } from '#main/sales/tables.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell, startShift } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { createCashDeskServices } from '../services.ts'
import { deskTrail } from '../test-desk.ts'
import { SALES_AT_ONCE } from './shift-sales.ts'

const staff = { owner: 'administrator', huda: 'cashier', omar: 'cashier' }

test('a shift counts its sales while it is open, and keeps the count and the difference at its end', async () => {
  using clock = testClock('2027-03-01T09:00:00.000Z')
  const shop = await openTestShop({ staff })
  const { request } = shop
  await shop.signIn('owner')
  // Two at 40 make 80.00 for each sale, the amount behind the figures below.
  const cart = [{ productId: await createProduct(shop, { sellingPrice: 40, initialStock: 9 }), quantity: 2 }]
  // The owner's shift stays open throughout, to show that its sale doesn't leak into the other
  // one.
  await startShift(shop)
  await sell(shop, cart)

  await shop.signIn('huda')
  const { id, cashier } = await request('shifts:start', { openingCash: 100.1, notes: 'Morning' })
  // Of the 100 paid, 20 goes back as change, so the drawer keeps 80.
  await sell(shop, cart, { payments: [{ method: 'cash', amount: 100 }] })
  await sell(shop, cart, { payments: [{ method: 'card', amount: 80 }] })
  // Shared by the checks before and after the end, where the closing fields override the two
  // nulls.
  const live = { id, salesCount: 2, salesTotal: 160, cashSales: 80, expectedCash: null, closedBy: null }
  expect((await request('shifts:current')).currentShift).toMatchObject(live)
  expect(await request('shifts:get', id)).toMatchObject(live)
  // The list shows stored figures, so the same open shift has no sales here.
  expect(await request('shifts:list', { cashierUserId: cashier.id })).toMatchObject({
    total: 1,
    items: [{ id, salesCount: 0, salesTotal: 0, cashSales: 0 }],
  })

  await clock.advance(60_000)
  await shop.signIn('owner')
  // The owner may end another's shift. Expected is 100.10 + 80.00 = 180.10, and 177.60 was
  // counted, so 2.50 is missing.
  expect(await request('shifts:end', { shiftId: id, actualCash: 177.6 })).toMatchObject({
    ...live,
    status: 'closed',
    cashier: { displayName: 'huda' },
    closedBy: { displayName: 'owner' },
    expectedCash: 180.1,
    actualCash: 177.6,
    difference: -2.5,
    notes: 'Morning',
  })
  // The owner's open shift is counted, but its sale of 80 isn't in the totals yet.
  expect(await request('shifts:report')).toEqual({
    openShiftCount: 1,
    closedShiftCount: 1,
    totalSales: 160,
    totalCashSales: 80,
    totalDifference: -2.5,
  })

  const count = { expectedCashCents: 18010, actualCashCents: 17760, differenceCents: -250 }
  const { audit, events } = deskTrail(shop.db)
  // The first entry belongs to the owner's own shift, here and in the events.
  expect(audit.slice(1)).toEqual([
    ['shift.start', id, { openingCashCents: 10010 }],
    ['shift.end', id, count],
  ])
  // The opening event still has the state of that moment, though it is read after the end.
  expect(events.slice(1)).toEqual([
    ['shift opened', id, expect.objectContaining({ status: 'open', differenceCents: null, salesCount: 0 })],
    [
      'shift closed',
      id,
      {
        id,
        status: 'closed',
        cashierUserId: cashier.id,
        openingCashCents: 10010,
        ...count,
        salesCount: 2,
        salesTotalCents: 16000,
        cashSalesCents: 8000,
        openedAt: '2027-03-01T09:00:00.000Z',
        closedAt: '2027-03-01T09:01:00.000Z',
      },
    ],
  ])
})

type Document = Partial<Pick<typeof sales.$inferInsert, 'kind' | 'status'>>
type Tender = readonly [method: typeof payments.$inferInsert.method, riyals: number]
const cash = (riyals: number): Tender => ['cash', riyals]
const card = (riyals: number): Tender => ['card', riyals]
const credit = (riyals: number): Tender => ['credit', riyals]

/** Starts a shift and writes equal documents of 80.00 straight into it. */
async function shiftWith(document: Document, tenders: readonly Tender[], copies = 1) {
  const { db, request } = await openTestShop()
  const { id: shiftId, cashier } = await request('shifts:start', { openingCash: 0 })
  const amounts = { subtotalCents: 8000, discountCents: 0, taxCents: 0, totalCents: 8000 }
  const owner = { shiftId, cashierUserId: cashier.id }
  db.transaction(tx => {
    for (const id of Array.from({ length: copies }, newId)) {
      // The document is spread last, so a case can override the status or add a kind.
      insertRow(tx, sales, { id, status: 'completed', saleType: 'cash', ...owner, ...amounts, ...document })
      // The order matters: tenders are applied one after the other until the 80.00 is paid.
      for (const [method, riyals] of tenders)
        insertRow(tx, payments, { saleId: id, method, amountCents: riyals * 100 })
    }
  })
  return { request, shiftId }
}

// Cash counts only for what earlier tenders left open: after 50 by card, 30 of the 50 in cash
// stays. In three parts of 50, the first gives 50, the second 30 and the third nothing. Returns
// turn count and amounts negative, and tickets that aren't completed add nothing.
test.each<[string, Document, Tender[], count: number, cashSales: number]>([
  ['cash with change', {}, [cash(100)], 1, 80],
  ['card, then cash for the rest', {}, [card(50), cash(50)], 1, 30],
  ['cash before the card', {}, [cash(50), card(50)], 1, 50],
  ['cash after a card that paid all', {}, [card(90), cash(10)], 1, 0],
  ['cash in three parts', {}, [cash(50), cash(50), cash(50)], 1, 80],
  ['the account before the cash', {}, [credit(60), cash(30)], 1, 30],
  ['a debit note in cash', { kind: 'debit' }, [cash(80)], 1, 80],
  ['a return in cash', { kind: 'return' }, [cash(80)], -1, -80],
  ['a return to the account', { kind: 'return' }, [credit(80)], -1, 0],
  ['an open ticket', { status: 'suspended' }, [], 0, 0],
  ['a cancelled ticket', { status: 'cancelled' }, [], 0, 0],
])(
  'the figures of a shift with one document of 80.00: %s',
  async (_, document, tenders, salesCount, cashSales) => {
    const { request, shiftId } = await shiftWith(document, tenders)
    expect(await request('shifts:get', shiftId)).toMatchObject({
      salesCount,
      salesTotal: salesCount * 80,
      cashSales,
    })
  },
)

test('a shift that has been open for weeks counts each sale once, and lets other work run meanwhile', async () => {
  // Two full slices and one sale more, 16001 in all, so a sale lost or counted twice at either
  // boundary would show.
  const salesCount = 2 * SALES_AT_ONCE + 1
  const { request, shiftId } = await shiftWith({}, [card(50), cash(50)], salesCount)
  const figures = { salesCount, salesTotal: salesCount * 80, cashSales: salesCount * 30 }
  // Queued before the request, so it wins the race only if the request lets the event loop turn
  // before it has its answer.
  const otherWork = setImmediate('other work')
  const live = request('shifts:get', shiftId)
  expect(await Promise.race([live, otherWork])).toBe('other work')
  expect(await live).toMatchObject(figures)
  // Ending sums without slices, and must come to the same figures.
  expect(await request('shifts:end', { shiftId, actualCash: 0 })).toMatchObject(figures)
})

test('a sale goes to its seller’s shift; without one it needs a manager, or the rule switched off', async () => {
  const shop = await openTestShop({ staff })
  await shop.signIn('owner')
  const productId = await createProduct(shop, { sellingPrice: 5, initialStock: 9 })
  // A missing sale gives undefined, which passes for neither null nor a shift's id.
  const shiftOfSale = async () => findRow(shop.db, sales, (await sell(shop, [{ productId }])).id)?.shiftId

  // The rule is still on here, so it is the owner's permission that lets the sale go without a
  // shift.
  expect(await shiftOfSale()).toBeNull()
  const ownersShift = await startShift(shop)
  expect(await shiftOfSale()).toBe(ownersShift)
  await shop.signIn('huda')
  // A cashier lacks that permission, and the owner's open shift doesn't stand in for one of their
  // own.
  await expect(shiftOfSale()).rejects.toThrow('An active shift is required before performing sales.')

  const off = { requireShiftForSales: false }
  await expect(shop.request('shifts:update-settings', off)).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })
  await shop.signIn('owner')
  await shop.request('shifts:update-settings', off)
  expect(deskTrail(shop.db).audit.at(-1)).toEqual(['shift.settings.update', 'default', off])
  // Seeding again must leave the stored choice alone; the status below would otherwise show the
  // rule switched on.
  createCashDeskServices(shop.db).seedDefaults() // as the next start does
  await shop.signIn('huda')
  expect(await shop.request('shifts:status')).toEqual({ settings: off, currentShift: null })
  expect(await shiftOfSale()).toBeNull()
  // Even with the rule off, a sale goes to the seller's shift if there is one.
  const hudasShift = await startShift(shop)
  expect(await shiftOfSale()).toBe(hudasShift)
})

test('a cashier has one open shift, and ends only their own, once', async () => {
  const shop = await openTestShop({ staff })
  const end = (shiftId: string) => shop.request('shifts:end', { shiftId, actualCash: 0, notes: '' })
  await shop.signIn('huda')
  const { id } = await shop.request('shifts:start', { openingCash: 50, notes: 'Morning' })
  await expect(startShift(shop)).rejects.toThrow('You already have an open shift.')
  await shop.signIn('omar')
  // The refusal leaves the shift open, so its own cashier can still end it below.
  await expect(end(id)).rejects.toThrow('You can only close your own shift.')

  await shop.signIn('huda')
  // Nothing was counted of the 50 at the start, hence -50. The empty notes replace the earlier
  // text.
  expect(await end(id)).toMatchObject({ expectedCash: 50, difference: -50, notes: '' })
  // An ended shift and one that never existed are refused alike; reading an unknown one gives a
  // not-found error instead.
  for (const shiftId of [id, 'unknown'])
    await expect(end(shiftId)).rejects.toThrow('An open shift is required to close.')
  await expect(shop.request('shifts:get', 'unknown')).rejects.toMatchObject({ code: 'AUTH_NOT_FOUND' })

  const next = await startShift(shop)
  const listed = async (query: object) => {
    const { items, total } = await shop.request('shifts:list', query)
    return [items.map(shift => shift.id), total]
  }
  expect(await listed({})).toEqual([[next, id], 2])
  expect(await listed({ status: 'closed' })).toEqual([[id], 1])
  // The second page of one holds the older shift, while the total still counts both.
  expect(await listed({ page: 2, pageSize: 1 })).toEqual([[id], 2])
})
