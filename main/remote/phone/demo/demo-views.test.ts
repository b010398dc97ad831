/*
 * Checks the demo shop through its views, with the clock set to a known moment. The expected
 * figures are worked out by hand from the product and sales tables, so a change to a price, a
 * basket or a stock level has to be carried over here. Each test opens its own clock and views and
 * so starts without a cached shop.
 */
import { expect, onTestFinished, test } from 'vitest'
import { sumOf } from '#common/sum-of.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { demoViews } from './demo-views.ts'

const HOUR_MS = 3_600_000

function openDemo() {
  // Half past nine in the evening, local time. The oldest of the six recent sales is eight hours
  // back, at 13:30, so all six fall on the same day; early in the morning some would belong to
  // yesterday.
  const clock = testClock(new Date(2027, 2, 1, 21, 30).toISOString())
  onTestFinished(() => clock[Symbol.dispose]())
  return { clock, views: demoViews() }
}

const idsOf = (items: readonly { readonly id: string }[]) => items.map(({ id }) => id).join(' ')

test('the figures of the day follow from its sales, stock and customers', async () => {
  const { views } = openDemo()
  // The return of 900 explains most of the differences: sales of 32,700 less 900 leave 31,800, and
  // over six transactions that is 5300. It also lowers the cash, 4800 + 5000 - 900 = 8900.
  const overview = await views.overview('branch-main')
  expect(overview).toMatchObject({
    businessMode: 'restaurant',
    isDemo: true,
    todaySalesCents: 32_700,
    returnsCents: 900,
    todayNetCents: 31_800,
    todayProfitCents: 14_320,
    todayTransactions: 6,
    avgInvoiceCents: 5300,
    cashSalesCents: 8900,
    cardSalesCents: 6800,
    creditSalesCents: 16_100,
    lowStockCount: 2,
    outOfStockCount: 2,
    expiringCount: 4,
    receivablesCents: 230_200,
    receivablesCustomers: 4,
  })
  expect(overview.trend7d[0]).toMatchObject({ date: '2027-02-23', label: '02-23', netSalesCents: 41_200 })
  expect(overview.trend7d[6]).toMatchObject({ date: '2027-03-01', netSalesCents: 31_800 })
  expect(idsOf(overview.topProducts)).toBe('p-espresso p-saudi-coffee p-croissant p-karak p-dates')

  const report = await views.report('branch-main', 'month')
  // The range comes back as asked, while the net is still today's.
  expect(report).toMatchObject({ range: 'month', netCents: 31_800, inventoryValueCents: 353_570 })
  expect(idsOf(report.slowProducts)).toBe('p-honey p-rice p-labneh p-dates p-laban')
})

test('payments, statements and the e-invoicing error agree with the sales', async () => {
  const { views } = openDemo()
  // Seven sales of the main branch and the one of the other branch. A week is needed because two
  // of the eight are from yesterday.
  const all = [...(await views.sales('branch-main', 'week')), ...(await views.sales('branch-school', 'week'))]
  expect(all).toHaveLength(8)
  for (const { payments, totalCents, taxCents } of all) {
    expect(sumOf(payments, payment => payment.amountCents)).toBe(totalCents)
    // Tax is worked out line by line and then added up, so it may differ a little from the tax on
    // the whole total.
    expect(Math.abs(taxCents - (totalCents * 15) / 115)).toBeLessThan(2)
  }
  const customers = await views.customers()
  for (const { customerId, customerName } of all.filter(sale => sale.customerId))
    expect(customers).toContainEqual(expect.objectContaining({ id: customerId, name: customerName }))

  const statements = await Promise.all(customers.map(({ id }) => views.customer(id)))
  // In the order of the customers. Only the first two have movements, and the balance after the
  // newest one equals the customer's own.
  expect(
    statements.map(account => account?.statement.map(entry => [entry.amountCents, entry.balanceAfterCents])),
  ).toEqual([
    [
      [4400, 46_700],
      [-20_000, 42_300],
    ],
    [[11_700, 152_000]],
    [],
    [],
    [],
  ])
  const rejected = all.find(sale => sale.zatcaStatus === 'rejected')
  expect((await views.zatca()).recentErrors).toMatchObject([
    { invoiceNumber: rejected?.invoiceNumber, at: rejected?.completedAt },
  ])
})

// The searches cover letter case and outer spaces, the Arabic name and the barcode. Expiring and
// expired together make up the five products with a date, and the last row shows that filter and
// search must both match.
test.each([
  ['all', '', 12],
  ['all', ' MILK ', 1],
  ['all', 'قهوة', 1],
  ['all', '2000000000015', 1],
  ['low', '', 2],
  ['out', '', 2],
  ['expiring', '', 4],
  ['expired', '', 1],
  ['damaged', '', 2],
  ['damaged', 'labneh', 1],
])('the filter "%s" with the search "%s" finds %i products', async (filter, search, count) =>
  expect(await openDemo().views.products(filter, search)).toHaveLength(count),
)

test('each branch has its own sales, and an unknown one has none', async () => {
  const { views } = openDemo()
  const countOf = async (branch: string, range: string) => (await views.sales(branch, range)).length
  expect(await countOf('branch-main', 'today')).toBe(6)
  expect(await countOf('branch-main', 'week')).toBe(7)
  expect(await countOf('branch-school', 'today')).toBe(0)
  expect(await countOf('branch-school', 'month')).toBe(1)

  // A retail branch must lack the key altogether, not merely hold undefined.
  expect(await views.overview('branch-school')).not.toHaveProperty('restaurant')
  const unknown = await views.overview('default')
  expect(unknown).toMatchObject({ businessMode: 'restaurant', todayTransactions: 0, recentSales: [] })
  expect(await Promise.all([views.sale('x'), views.product('x'), views.customer('x')])).toEqual([
    null,
    null,
    null,
  ])
})

test('the next day has sales too, also for a phone that has asked since midnight', async () => {
  const { clock, views } = openDemo()
  const salesToday = async () => (await views.overview('branch-main')).todayTransactions
  expect(await salesToday()).toBe(6)
  // Now it is 00:30. The shop is rebuilt, but its newest sale is from 23:25, so the new day has
  // none yet.
  await clock.advance(3 * HOUR_MS)
  expect(await salesToday()).toBe(0)
  // At 09:30 even the sale of eight hours ago, at 01:30, belongs to the new day. A shop kept from
  // 00:30 would still give 0.
  await clock.advance(9 * HOUR_MS)
  expect(await salesToday()).toBe(6)
})
