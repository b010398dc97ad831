/*
 * Runs the posting passes and the purchase ledger against a test shop and compares the journal's
 * text lines with what each business event should book. Most tests start from openBooks, whose
 * newEntries asks for a pass and returns only what was gained since its last call. Faults are made
 * by taking the system key off an account, so that drafts which need it are refused, and mended by
 * putting the key back. Tests that depend on delays or dates move a test clock.
 */
import { eq, sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import type { BackgroundJobs } from '#main/runtime/index.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier, REGISTERED_PROFILE, returnToSupplier } from '#main/testing/test-purchase.ts'
import { onAccount, returnGoods, sell, startShift, writeDebitNote } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { accounts, journalEntries } from '../tables.ts'
import { entriesOf } from '../test-books.ts'

const DAY_MS = 86_400_000

/** A shop with 10 teas at 6.00 each that sell for 11.50, whose books have just begun. */
async function openBooks() {
  const shop = await openTestShop()
  const tea = await createProduct(shop, { purchasePrice: 6, sellingPrice: 11.5, initialStock: 10 })
  const shiftId = await startShift(shop)
  await shop.request('accounting:enable', { openingCash: 0, openingBank: 0 })
  // The entries that opening the books wrote are counted here, so the first newEntries leaves them
  // out.
  let seen = entriesOf(shop.db).length
  /** What the journal has gained since the last call, once all that waits is posted. */
  async function newEntries({ full = false } = {}): Promise<string[]> {
    await shop.accounting.passes.postPending({ full })
    const entries = entriesOf(shop.db)
    const gained = entries.slice(seen)
    seen = entries.length
    return gained
  }
  return { ...shop, tea, shiftId, newEntries }
}

/** Days on which the application is off. */
async function closedFor(
  { jobs }: { jobs: BackgroundJobs },
  clock: ReturnType<typeof testClock>,
  days: number,
) {
  // Stopped before the clock moves, so no pass runs during those days. The same PostingPasses goes
  // on afterwards, and its first full pass is already spent, so the next one is routine unless
  // asked otherwise.
  await jobs.stop()
  await clock.advance(days * DAY_MS)
  jobs.resume()
}

test('every document is posted, once', async () => {
  const shop = await openBooks()
  const { request, tea, newEntries } = shop
  const { id: noor } = await request('customers:create', { name: 'Noor', creditLimit: 100 })
  // Three teas come to 34.50, of which 10.00 is paid in cash and 24.50 goes on the account.
  const sale = await sell(shop, [{ productId: tea, quantity: 3 }], onAccount(noor, 24.5, 10))
  await returnGoods(shop, sale, { [tea]: 1 }, { refundMethod: 'credit' })
  await writeDebitNote(shop, sale, { [tea]: 2.3 }, { paymentMethod: 'card' })
  // 24.50 less the 11.50 credited for the returned tea leaves 13.00, so this settles the account.
  await request('customers:record-payment', { customerId: noor, method: 'transfer', amount: 13 })
  // The quantity is the new level: 10 - 3 + 1 makes 8 teas, so 7 writes off one at 6.00.
  await request('inventory:adjust', { productId: tea, quantity: 7, notes: 'Broken' })
  const { id: sessionId } = await request('cash:open', { openingBalance: 0 })
  // Half of the 3.00 tax is recoverable (5000 of 10000), so 1.50 goes to vat_input and the other
  // 1.50 joins the net 20.00 as an expense of 21.50.
  const expense = { kind: 'expense', amount: 23, taxAmount: 3, vatRecoveryBps: 5000, reference: 'Ice' }
  await request('cash:transact', { sessionId, ...expense })
  // The drawer should hold the 10.00 from the sale, so counting 9.00 leaves it 1.00 short.
  await request('shifts:end', { shiftId: shop.shiftId, actualCash: 9 })

  // The stock adjustment comes first although it happened later than the sale, because a pass
  // posts movements before documents.
  expect(await newEntries()).toEqual([
    'Stock adjustment: inventory_adjustment 600, inventory -600',
    'Sale INV-000001: cash 1000, receivables 2450, sales_revenue -3000, vat_output -450, cogs 1800, inventory -1800',
    'Sale return INV-RET-000002: sales_returns 1000, vat_output 150, receivables -1150, inventory 600, cogs -600',
    'Sale INV-DN-000003: card_clearing 230, sales_revenue -200, vat_output -30',
    'Customer payment: bank 1300, receivables -1300',
    'Cash expense: general_expense 2150, vat_input 150, cash -2300',
    'Shift cash difference: cash_short 100, cash -100',
  ])
  // Even a full pass finds nothing left to post.
  expect(await newEntries({ full: true })).toEqual([])
})

test('buying is posted with its document, and a purchase that the books refuse is not recorded', async () => {
  const shop = await openBooks()
  const { db, tea } = shop
  const supplierId = await createSupplier(shop, { profile: REGISTERED_PROFILE })
  const bought = (supplierInvoiceNumber: string) =>
    buy(shop, supplierId, [{ productId: tea, quantity: 2, vatRecoveryBps: 10_000 }], {
      supplierInvoiceNumber,
      payments: [{ method: 'transfer', amount: 5 }],
    })
  const purchase = await bought('GV-1')
  await returnToSupplier(shop, purchase, { [tea]: 2 })
  const payment = { supplierId, method: 'cash', amount: 1 }
  await bought('GV-2')
  await shop.request('suppliers:record-payment', payment)
  const { accountingEntryNumber } = await shop.request('purchases:get', purchase.id)
  // Entry numbers begin at 1 and the array at 0. The purchase has its number before the test asks
  // for any pass, as buying posts at once.
  expect(entriesOf(db)[(accountingEntryNumber ?? 0) - 1]).toBe(
    'Purchase PUR-000001: inventory 2000, vat_input 300, payables -2300',
  )
  // Two purchases, the transfer paid with each, one return and one separate supplier payment make
  // six.
  expect(await shop.newEntries()).toHaveLength(6)

  const withoutPayables = (key: string | null) =>
    db.transaction(tx => tx.update(accounts).set({ systemKey: key }).where(eq(accounts.code, '2100')).run())
  // Without an account that carries this key, the entry can't be written, and the request has to
  // fail with it.
  withoutPayables(null)
  const isRefused = { code: 'VALIDATION_FAILED', message: 'System account missing: payables' }
  await expect(bought('GV-3')).rejects.toMatchObject(isRefused)
  await expect(shop.request('suppliers:record-payment', payment)).rejects.toMatchObject(isRefused)
  withoutPayables('payables')
  // GV-1, GV-2 and the return are there, but not GV-3.
  expect(await shop.request('purchases:list', {})).toMatchObject({ total: 3 })
  expect(await shop.newEntries({ full: true })).toEqual([])
})

test('a document that fails holds up no other, and is posted once its fault is mended', async () => {
  using clock = testClock()
  const shop = await openBooks()
  const { db, tea } = shop
  const cardless = (key: string | null) =>
    db.transaction(tx => tx.update(accounts).set({ systemKey: key }).where(eq(accounts.code, '1130')).run())
  // Only the card sale needs this account, so the cash sale made after it must still be posted.
  cardless(null)
  await sell(shop, [{ productId: tea }], { payments: [{ method: 'card', amount: 11.5 }] })
  await sell(shop, [{ productId: tea }])
  expect(await shop.newEntries()).toEqual([expect.stringContaining('Sale INV-000002: cash')])
  // The failed sale is recent enough for a routine pass to try it again, which brings its attempts
  // to 2.
  expect(await shop.accounting.passes.postPending()).toEqual({ posted: 0, failed: 1 })
  const failure = { sourceType: 'sale', error: 'System account missing: card_clearing', attempts: 2 }
  expect(await shop.request('accounting:failures')).toMatchObject([failure])
  expect(await shop.request('accounting:status')).toMatchObject({ pendingFailures: 1 })

  cardless('card_clearing')
  // Eight days put the sale outside the seven that a routine pass looks back for failed documents.
  await closedFor(shop, clock, 8)
  // too old for a routine pass
  expect(await shop.newEntries()).toEqual([])
  expect(await shop.newEntries({ full: true })).toEqual([
    expect.stringContaining('Sale INV-000001: card_clearing 1150'),
  ])
  expect(await shop.request('accounting:failures')).toEqual([])
})

test('the returns of a sale take back exactly what it had booked', async () => {
  const shop = await openTestShop()
  // three of them cost 10.00 together
  const jam = await createProduct(shop, { purchasePrice: 3.33, sellingPrice: 11.5 })
  await startShift(shop)
  await shop.request('accounting:enable', { openingCash: 0, openingBank: 0 })
  await buy(shop, await createSupplier(shop), [{ productId: jam, quantity: 3, unitPrice: 2.9 }])
  const sale = await sell(shop, [{ productId: jam, quantity: 3 }])
  // Three separate returns, so that each share has to be rounded by itself.
  for (let unit = 0; unit < 3; unit++) await returnGoods(shop, sale, { [jam]: 1 })
  await shop.accounting.passes.postPending()
  const costs = entriesOf(shop.db).flatMap(entry => entry.match(/cogs -?\d+/) ?? [])
  // The shares are differences of rounded running totals: of 1001, one unit makes 334, two make
  // 667 and three make 1001, which gives 334, 333 and 334. Rounding each third alone would take
  // back 1002.
  expect(costs).toEqual(['cogs 1001', 'cogs -334', 'cogs -333', 'cogs -334'])
})

test('the fees of an online order have no cost, and its goods come back at theirs', async () => {
  const shop = await openBooks()
  // The goods explain 1150 of the order's 2300; the rest becomes a line for fees, which must not
  // get a cost.
  const items = [{ productId: shop.tea, productName: 'Tea', quantity: 1, lineTotalCents: 1150 }]
  const order = { onlineOrderId: 'order-1', orderNumber: 1, kind: 'drive-thru', tableName: null } as const
  const { saleId } = await shop.sales.platform.completeFromPlatformOrder({
    ...order,
    items,
    totalCents: 2300,
  })
  // A dearer purchase between the sale and its return. The tea must still come back at the 600 it
  // was sold at.
  await buy(shop, await createSupplier(shop), [{ productId: shop.tea, quantity: 9, unitPrice: 8 }])
  const { lines } = await shop.request('sales:get', saleId)
  // Takes back one of every line of the sale, the fees included.
  await returnGoods(shop, { id: saleId }, Object.fromEntries(lines.map(({ productId }) => [productId, 1])))
  const entries = await shop.newEntries()
  expect(entries.flatMap(entry => entry.match(/cogs -?\d+/) ?? [])).toEqual(['cogs 600', 'cogs -600'])
  const period = { from: '2020-01-01T00:00:00Z', to: '2100-01-01T00:00:00Z' }
  expect(await shop.request('reports:profit', period)).toMatchObject({ missingCostLines: 0 })
})

test('a movement that cannot be posted holds those behind it, and a closed month moves a posting past it', async () => {
  using clock = testClock('2027-02-27T09:00:00.000Z')
  const shop = await openBooks()
  const { db, tea, request } = shop
  const issue = () => request('inventory:issue', { productId: tea, quantity: 1 })
  const withoutAdjustments = (key: string | null) =>
    db.transaction(tx => tx.update(accounts).set({ systemKey: key }).where(eq(accounts.code, '5200')).run())
  withoutAdjustments(null)
  await issue()
  await sell(shop, [{ productId: tea }])
  await issue()
  expect(await shop.newEntries()).toEqual([expect.stringContaining('Sale')])
  // Two issues wait, but only the first is tried and counted, as it holds up the second.
  expect(await shop.accounting.passes.postPending()).toEqual({ posted: 0, failed: 1 })

  withoutAdjustments('inventory_adjustment')
  await closedFor(shop, clock, 3)
  // The clock now stands at 2 March, while both issues were made on 27 February, inside the locked
  // period.
  const lockedThrough = '2027-02-28T23:59:59.999Z'
  db.transaction(tx => tx.run(sql`UPDATE "AccountingSettings" SET "lockedThrough" = ${lockedThrough}`))
  expect(await shop.newEntries()).toHaveLength(2)
  const dates = db.select({ date: journalEntries.entryDate }).from(journalEntries).all().slice(-2)
  // Both entries are dated to the first moment after the lock instead of the day of the movement.
  expect(dates).toEqual([{ date: '2027-03-01T00:00:00.000Z' }, { date: '2027-03-01T00:00:00.000Z' }])
})

test('a sale reaches the journal by itself, soon after it was made', async () => {
  using clock = testClock()
  const { db, tea, request } = await openBooks()
  // Lets the job's first pass, due after 5000 ms, go by before the entries are counted.
  await clock.advance(5000)
  const before = entriesOf(db).length
  await sell({ request }, [{ productId: tea }])
  await clock.advance(1000)
  await request('accounting:status')
  await sell({ request }, [{ productId: tea }])
  // 1000 + 499 ms after the first sale is 1 ms short of the delay of 1500.
  await clock.advance(499)
  expect(entriesOf(db)).toHaveLength(before)
  // The pass comes 1500 ms after the first sale; the second sale doesn't put it off, and is posted
  // with it.
  await clock.advance(1)
  await expect.poll(() => entriesOf(db)).toHaveLength(before + 2)
})
