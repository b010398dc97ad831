/*
 * Runs the shop's figures through one working day in a single test. A prepared month of trade is
 * placed in a folder, the application starts on it, and the steps that follow share one page: the
 * day's key figures are read before and after a sale, the reports are compared with what the
 * accounting calls return, and an emptied date is refused. The steps depend on their order, since
 * each picks up on the screen that the previous one left. A cashier then signs in and finds both
 * places closed.
 */
import { expect, test } from 'vitest'
import { fromCents } from '#common/decimal.ts'
import { formatMoney } from '#common/format-money.ts'
import { localDayOf } from '#common/local-day-of.ts'
import type { BalanceSheet, IncomeStatement } from '#contract/accounting-statements.ts'
import { formMessages } from '#contract/messages/form-messages.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { inTheMorning } from '#main/testing/time-zone.ts'
import { auth } from '#renderer/access/auth-labels.ts'
import { dashboard } from '#renderer/dashboard/dashboard-labels.ts'
import { reportLabels, reports } from '#renderer/reports/report-labels.ts'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { register } from '#renderer/sales/register/register-labels.ts'
import { settingsFields } from '#renderer/settings/settings-labels.ts'
import { getShellRoute, type RouteId, routePhaseLabel } from '#renderer/shell/routes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import type { Label } from '#renderer/ui/language.ts'
import { OWNER } from '../bench/bench-shop.ts'
import { startApplication } from '../window/application.ts'
import { installMonthOfTrade } from '../window/month-of-trade.ts'
import type { Page } from '../window/page.ts'

const HONEY = '6281000000035' // 95.00, of which 12.39 is VAT

test('an owner sees the day change with a sale and reads the month; a cashier sees neither', async () => {
  inTheMorning()
  const folder = temporaryFolder()
  await installMonthOfTrade(folder)
  await using application = await startApplication({ folder })
  const { page } = application
  await signIn(page, OWNER.username)
  await watchTheDay(page)
  await readReports(page)
  await emptyDate(page)

  // The refused date is still on screen here, so the message has to change language along with the
  // page. The second switch below restores Arabic, which the sign-out and sign-in steps need to
  // find their labels.
  await page.click('button', `${settingsFields.switchDirection.ar} RTL`)
  await page.see(formMessages.dayMissing.en)
  await page.click('button', getShellRoute('dashboard').label.en)
  await page.see(dashboard.lowStockItems.en)
  await page.click('button', `${settingsFields.switchDirection.en} LTR`)

  await page.click('button', auth.logout.ar)
  // The button that opens the dialog and the one that confirms inside it have the same name, so
  // the second click is limited to the dialog.
  await page.within('dialog', auth.logout.ar).click('button', auth.logout.ar)
  await signIn(page, 'sami')
  await page.within('main', getShellRoute('register').label.ar).see(common.total.ar)
  for (const id of ['dashboard', 'reports'] as const) await page.find('button', closedEntry(id))
  // Calls the desktop API directly, past the closed menu entry, so the refusal cannot come from
  // the menu alone. The promise is left without await for `rejects` to take up.
  const summary = page.evaluate('desktopApi.dashboard.summary({})')
  await expect(summary).rejects.toThrow('FORBIDDEN')
})

/**
 * A closed entry's button carries the phase text after its label. The test body runs once the
 * module has loaded, so this constant is set by then although it stands below.
 */
const closedEntry = (id: RouteId): string => `${getShellRoute(id).label.ar} — ${routePhaseLabel(id, 'rtl')}`

/**
 * Works only while the page is in Arabic. Every username given here is signed in with the owner's
 * password, so the prepared cashier must have the same one.
 */
async function signIn(page: Page, username: string): Promise<void> {
  await page.type('textbox', auth.username.ar, username)
  await page.type('textbox', auth.password.ar, OWNER.password)
  await page.click('button', auth.signIn.ar)
}

/** The key figures by their labels. */
async function figuresOn(page: Page): Promise<Record<string, number>> {
  // The figure must be the node directly after its h3; anything placed between the two would be
  // read in its stead.
  const cards = await page.evaluate<[label: string, figure: string][]>(`
    [...document.querySelectorAll('main h3')].map(label => [label.innerText, label.nextSibling.innerText])`)
  // Number() cannot read thousands separators: '1,234.50' has to become '1234.50' first, or the
  // result is NaN.
  return Object.fromEntries(cards.map(([label, figure]) => [label, Number(figure.replaceAll(',', ''))]))
}

async function watchTheDay(page: Page): Promise<void> {
  await page.see(dashboard.topCashiersToday.ar)
  const before = await figuresOn(page)

  await page.click('button', getShellRoute('register').label.ar)
  await page.see(register.waitingForInput.ar)
  // Spreading the barcode sends it digit by digit, as separate key presses, before Enter.
  await page.press(...HONEY, 'Enter', 'F4')
  await page.within('dialog', payment.completePayment.ar).see('95.00')
  await page.press(...'100', 'Enter', 'Enter')
  await page.see(register.saleCompleted.ar)

  await page.click('button', getShellRoute('dashboard').label.ar)
  await page.see(dashboard.topCashiersToday.ar)
  const after = await figuresOn(page)
  // Rounding to cents removes floating-point residue, as in 0.3 - 0.1 = 0.19999999999999998, which
  // would fail the exact comparison. A label absent from a reading counts as 0.
  const changeOf = ({ ar }: Label) => Number(((after[ar] ?? 0) - (before[ar] ?? 0)).toFixed(2))
  const profit = changeOf(dashboard.grossProfit)
  expect(profit).toBeGreaterThan(0)
  const { orders, netSales, cashSales, cardSales, netIncome } = dashboard
  // 95.00 less 12.39 VAT gives 82.61. Cash sales grow by 95, not by the 100 handed over, and net
  // income grows by exactly the gross profit.
  expect([orders, netSales, cashSales, cardSales, netIncome].map(changeOf)).toEqual([1, 82.61, 95, 0, profit])
}

/** They agree with the books. */
async function readReports(page: Page): Promise<void> {
  const from = new Date()
  // Seven days including today. setDate carries over month ends: on 3 March the day becomes -3,
  // which is 25 February in a year without a leap day.
  from.setDate(from.getDate() - 6)
  const { income, balance } = await page.evaluate<{ income: IncomeStatement; balance: BalanceSheet }>(
    `(async () => ({
      income: await desktopApi.accounting.incomeStatement({ from: '${localDayOf(from)}' }),
      balance: await desktopApi.accounting.balanceSheet({}),
    }))()`,
  )
  // Expected amounts come from the API in cents and pass through the shared formatter, so no total
  // is fixed in this test.
  const see = (cents: number) => page.see(formatMoney(fromCents(cents)))
  const choose = ({ ar }: Label) => page.choose('combobox', reports.reportType.ar, ar)
  await page.click('button', getShellRoute('reports').label.ar)
  await page.type('textbox', common.from.ar, `${localDayOf(from)}T00:00`)
  await page.click('button', reports.runReport.ar)
  await see(income.salesRevenueCents)
  await choose(reportLabels.profit)
  await see(income.grossProfitCents)
  await see(income.netProfitCents)
  await choose(reportLabels['balance-sheet'])
  await see(balance.totalAssetsCents)
  await page.see(`✓ ${reports.balanceSheetHint.ar}`)
}

/** It is marked, and nothing is sent. */
async function emptyDate(page: Page): Promise<void> {
  // Takes the first reports entry in the diagnostics, which is the latest as long as the list runs
  // newest first. It needs an earlier report request to exist, and readReports has made some by
  // now.
  const latestRequest = () =>
    page.evaluate(`(async () => (await desktopApi.diagnostics.get())
    .find(({ operation }) => operation?.startsWith('reports:')).requestId)()`)
  const before = await latestRequest()
  await page.type('textbox', common.from.ar, '')
  await page.click('button', reports.runReport.ar)
  await page.see(formMessages.dayMissing.ar)
  await page.see(reports.selectReportHint.ar)
  // Compared after both messages have appeared, when the click has been dealt with. An unchanged
  // id means that no further reports request was recorded.
  expect(await latestRequest()).toBe(before)
}
