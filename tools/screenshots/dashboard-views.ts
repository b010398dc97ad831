/*
 * Photographs the top and the end of the dashboard. Run by itself, it takes both twice: in a shop
 * without a sale, and in one with a month of trade behind it.
 */
import { dashboard } from '#renderer/dashboard/dashboard-labels.ts'
import { OWNER } from '../bench/bench-shop.ts'
import { installMonthOfTrade } from '../window/month-of-trade.ts'
import { employ, signIn } from '../window/small-shop.ts'
import { route } from './common-views.ts'
import { photographAlone } from './photograph-alone.ts'
import { photograph, type View } from './photographer.ts'

const top = (name: string): View => ({
  name,
  // Waits for the chart of orders, so that the picture isn't taken before it is drawn.
  async open(page, text) {
    await route('dashboard').open(page, text)
    await page.find('application', text(dashboard.ordersTrend7d))
  },
})

export const DASHBOARD_VIEWS: readonly View[] = [
  top('dashboard'),
  {
    name: 'dashboard-end',
    async open(page, text) {
      await top('').open(page, text)
      await page.evaluate(`document.querySelector('main dl').scrollIntoView()`)
    },
  },
]

// The dashboard alone, in a shop without a sale and after a month of trade.
if (import.meta.main) {
  // Other names keep the second round from overwriting these pictures.
  const empty = DASHBOARD_VIEWS.map(view => ({ ...view, name: `${view.name}-empty` }))
  await photographAlone('retail', async page => {
    await employ(page)
    await signIn(page)
    await photograph(page, empty)
  })
  await photographAlone(installMonthOfTrade, async page => {
    // This shop comes with its administrator, so nobody is employed here. The reload lets the page
    // start again, now signed in.
    await page.evaluate(`desktopApi.auth.login(${JSON.stringify(OWNER)})`)
    await page.reload()
    await photograph(page, DASHBOARD_VIEWS)
  })
}
