/*
 * Photographs the reports page once for each of the chosen reports, by picking the type in its
 * combobox. Other shops can use the list too; run directly, it is taken over an installed month of
 * trade.
 */
import { reportLabels, reports } from '#renderer/reports/report-labels.ts'
import { OWNER } from '../bench/bench-shop.ts'
import { installMonthOfTrade } from '../window/month-of-trade.ts'
import { route } from './common-views.ts'
import { photographAlone } from './photograph-alone.ts'
import { photograph, type View } from './photographer.ts'

const report = (id: keyof typeof reportLabels): View => ({
  name: `report-${id}`,
  async open(page, text) {
    await route('reports').open(page, text)
    await page.choose('combobox', text(reports.reportType), text(reportLabels[id]))
  },
})

/** The shop must keep its books. */
export const REPORT_VIEWS: readonly View[] = [
  report('daily-sales'),
  report('monthly-sales'),
  report('purchases'),
  report('profit'),
  report('balance-sheet'),
]

// The reports alone, over a month of trade: `node tools/screenshots/report-views.ts profit`
if (import.meta.main)
  await photographAlone(installMonthOfTrade, async page => {
    // The login goes past the screens, so the page is reloaded to start again with the owner
    // signed in.
    await page.evaluate(`desktopApi.auth.login(${JSON.stringify(OWNER)})`)
    await page.reload()
    await photograph(page, REPORT_VIEWS)
  })
