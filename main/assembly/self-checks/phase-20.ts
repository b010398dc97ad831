/*
 * Plays the day in three flows that run in the page one after another: openShop, sellInShift and
 * closeDay. Plain results carry ids and prices from one flow to the next. The first two sign out
 * at their end, so that the next one can sign in as somebody else. Within a flow, check stops at
 * the first step that fails; runPhase20SmokeTest compares the totals afterwards. The database must
 * be fresh, because the first flow creates the administrator.
 */
import type { DesktopApi } from '#contract/desktop-api.ts'
import type { ReportDateRangeQuery } from '#contract/reports.ts'
import type { HostWindow } from '#host/desktop-host.ts'
import { nowMs } from '#main/runtime/index.ts'
import { PHASE_20_ACCOUNTS } from './accounts.ts'
import { type Check, checkSecurity, executeRenderer } from './in-page.ts'

const { administrator: ADMINISTRATOR, cashier: CASHIER } = PHASE_20_ACCOUNTS

/**
 * Gives an ISO time in UTC; -24 means this time yesterday.
 */
const hoursFromNow = (hours: number): string => new Date(nowMs() + hours * 3_600_000).toISOString()

/** A shop's first day: goods are bought and sold, money is counted, one piece comes back, a backup is made. */
export async function runPhase20SmokeTest(window: HostWindow) {
  const shop = await executeRenderer(window, openShop, { administrator: ADMINISTRATOR, cashier: CASHIER })
  const trade = await executeRenderer(window, sellInShift, { cashier: CASHIER, product: shop.product })
  // The period reaches a day to either side of now, so the sale just made falls within it. It is
  // worked out here because a flow in the page can't call hoursFromNow.
  const office = await executeRenderer(window, closeDay, {
    administrator: ADMINISTRATOR,
    saleId: trade.saleId,
    productId: shop.product.id,
    period: { from: hoursFromNow(-24), to: hoursFromNow(24) },
  })
  const { reportSalesCount, auditRecords } = office
  // The test for positive totals is negated as a whole, so that a total that isn't a number fails
  // as well.
  if (
    !(shop.purchaseTotal > 0 && trade.saleTotal > 0) ||
    office.stockedProducts < shop.productCount ||
    office.saleReturnCount < 1 ||
    reportSalesCount < 1 ||
    auditRecords < 10
  )
    throw new Error('Phase 20 smoke flow assertions failed')
  // The four fixed trues need no test here: the flows would have thrown already if the return, the
  // shift, the cash or the backup had failed its check.
  return {
    phase: 20,
    bootstrap: shop.bootstrap,
    productCount: shop.productCount,
    purchaseTotal: shop.purchaseTotal,
    saleTotal: trade.saleTotal,
    returnCreated: true,
    shiftClosed: true,
    cashReconciled: true,
    backupValid: true,
    reportSalesCount,
    auditRecords,
    receiptPreviewLength: trade.receiptPreviewLength,
    ...(await checkSecurity(window)),
  }
}

interface Staff {
  readonly administrator: typeof ADMINISTRATOR
  readonly cashier: typeof CASHIER
}

/** The administrator enters the company, eight products and their purchase, and hires the cashier. */
async function openShop(api: DesktopApi, { administrator, cashier }: Staff, check: Check) {
  check((await api.auth.getBootstrapStatus()).required, 'Phase 20 smoke database was not fresh')
  const { username } = await api.auth.bootstrap({
    ...administrator,
    confirmPassword: administrator.password,
  })
  await api.printing.updateCompany({
    name: 'Phase 20 Market',
    legalName: 'Phase 20 Market Est.',
    address: 'King Fahd Road, Riyadh',
    phone: '0112345678',
    footerText: 'Thank you for your visit',
  })
  const category = await api.categories.create({ name: 'Grocery QA', code: 'GROC-QA' })
  // No unit is created in this flow, so the database must already hold one; the first in the list
  // will do.
  const unit = (await api.units.list({ search: '', status: 'all' }))[0]
  check(unit, 'Default unit was not seeded')

  const products: Awaited<ReturnType<typeof api.products.create>>[] = []
  // For i = 1 this gives the SKU P20-0001, a purchase price of 2.25, a selling price of 5.5 and
  // the barcode 629100000001, which sellInShift scans. The products are created one at a time, so
  // the first in the list is that one.
  for (let i = 1; i <= 8; i++)
    products.push(
      await api.products.create({
        sku: `P20-${String(i).padStart(4, '0')}`,
        name: `Phase20 Product ${i}`,
        categoryId: category.id,
        unitId: unit.id,
        purchasePrice: 2 + 0.25 * i,
        sellingPrice: 5 + 0.5 * i,
        taxRate: 0,
        minStock: 5,
        trackExpiry: false,
        barcodes: [{ barcode: `6291000${String(i).padStart(5, '0')}`, isPrimary: true }],
        priceLevels: [],
      }),
    )

  const supplier = await api.suppliers.create({ name: 'Phase 20 Supplier' })
  const lines = products.map(({ id, purchasePrice }) => ({
    productId: id,
    quantity: 40,
    unitPrice: purchasePrice,
    vatRecoveryBps: 0,
  }))
  // Pays for the whole purchase at once: the eight prices from 2.25 to 4 add up to 25, and 40
  // pieces of each make 1,000.
  const amount = lines.reduce((sum, { quantity, unitPrice }) => sum + quantity * unitPrice, 0)
  const { purchase } = await api.purchases.complete({
    supplierId: supplier.id,
    lines,
    payments: [{ method: 'cash', amount }],
  })

  const role = (await api.roles.list()).find(({ key }) => key === 'cashier')
  check(role, 'Cashier role was not seeded')
  await api.users.create({ ...cashier, roleIds: [role.id] })
  await api.auth.logout()
  const [product] = products
  check(product, 'No product was created')
  return { bootstrap: username, productCount: products.length, purchaseTotal: purchase.total, product }
}

interface ShiftInput {
  readonly cashier: typeof CASHIER
  readonly product: { readonly id: string; readonly sellingPrice: number }
}

/** The cashier scans and sells a product, looks at the receipt and counts the drawer. */
async function sellInShift(api: DesktopApi, { cashier, product }: ShiftInput, check: Check) {
  await api.auth.login({ username: cashier.username, password: cashier.password })
  const shift = await api.shifts.start({ openingCash: 100 })
  const scanned = await api.products.findByBarcode('629100000001')
  check(scanned?.id === product.id, 'Barcode lookup failed')
  // Three pieces at 5.5 are paid with exactly 16.5 in cash.
  const { sale } = await api.sales.complete({
    saleType: 'cash',
    lines: [{ productId: product.id, quantity: 3, unitPrice: product.sellingPrice }],
    payments: [{ method: 'cash', amount: 3 * product.sellingPrice }],
  })
  const { html } = await api.printing.previewReceipt({ saleId: sale.id, format: 'thermal' })
  // The length only rules out an empty preview; what the receipt says isn't checked.
  check(html.length >= 20, 'Receipt preview was empty')
  // The counted cash is made to fit the sale: the opening 100 and a total of 16.5 give 116.5.
  const ended = await api.shifts.end({ shiftId: shift.id, actualCash: shift.openingCash + sale.total })
  check(ended.status === 'closed', 'Shift close failed')
  await api.auth.logout()
  return { saleId: sale.id, saleTotal: sale.total, receiptPreviewLength: html.length }
}

interface OfficeInput {
  readonly administrator: typeof ADMINISTRATOR
  readonly saleId: string
  readonly productId: string
  readonly period: ReportDateRangeQuery
}

/** The administrator balances a cash session, takes one piece back, reads the reports and makes a backup. */
async function closeDay(api: DesktopApi, input: OfficeInput, check: Check) {
  const { administrator, saleId, productId, period } = input
  await api.auth.login({ username: administrator.username, password: administrator.password })
  const { id: sessionId } = await api.cash.open({ openingBalance: 500 })
  await api.cash.transact({ sessionId, kind: 'deposit', amount: 25 })
  // The balance is read back after the deposit and then handed in as the counted amount, so
  // closing must show a difference of zero.
  const { currentBalance } = await api.cash.get(sessionId)
  const { difference } = await api.cash.close({ sessionId, actualBalance: currentBalance })
  check(difference === 0, 'Cash reconciliation difference was not zero')

  // One of the three pieces sold comes back; the id that sellInShift returned ties the return to
  // its sale.
  const returned = await api.sales.createReturn({
    originalSaleId: saleId,
    lines: [{ productId, quantity: 1 }],
    reason: 'Phase 20 return',
    refundMethod: 'cash',
  })
  check(returned.kind === 'return', 'Sale return was not recorded')

  const sales = await api.reports.dailySales(period)
  const inventory = await api.reports.inventory()
  // The profit report and the dashboard are only called: their figures aren't used, but an error
  // in either ends the flow.
  await api.reports.profit(period)
  await api.dashboard.summary()
  const returns = await api.returns.report()

  const backup = await api.backup.create()
  const validation = await api.backup.validate(backup.id)
  check(validation.valid, `Backup validation failed: ${validation.message}`)
  return {
    stockedProducts: inventory.itemCount,
    saleReturnCount: returns.saleReturnCount,
    reportSalesCount: sales.totals.saleCount,
    auditRecords: (await api.audit.list({ page: 1, pageSize: 100 })).total,
  }
}
