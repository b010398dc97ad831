import type { TestPlatform } from '#main/testing/platform/test-platform.ts'
import { shifts } from '#renderer/cashdesk/shift-labels.ts'
import { site, textsFor } from '#renderer/online/site-labels.ts'
import { menu } from '#renderer/restaurant/menu/menu-labels.ts'
import { STATUS_LABEL } from '#renderer/restaurant/orders/order-labels.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { eventually, NotYet } from './eventually.ts'
import { goTo } from './go-to.ts'
import type { Page } from './page.ts'

const SLUG = 'wadi-coffee'

/** An administrator offers the demo menu on a new ordering site. Ends once the café hears of each order at once. */
export async function openOrderingSite(page: Page, platform: TestPlatform): Promise<void> {
  await goTo(page, 'menu')
  await page.click('button', menu.loadDemoItems.ar)
  await page.see('كابتشينو')
  await goTo(page, 'online')
  await page.type('textbox', site.accountCode.ar, platform.newAccountCode())
  await page.click('button', common.save.ar)
  await page.type('textbox', textsFor('cafe').nameField.ar, 'Wadi Coffee')
  await page.see(site.available.ar)
  await page.click('button', site.create.ar)
  await page.see('تم نشر المنيو على موقعك: 12 صنف')
  await page.see(`${SLUG}.admin`)
  await page.click('button', site.loginSaved.ar)
  await eventually(async () => {
    if (platform.listeners !== 1) throw new NotYet('The café listens to no orders')
  })
}

/** What a customer of the site orders: one of a dish from the demo menu. */
export function ordered(platform: TestPlatform, name: string) {
  const dish = platform.menuOf(SLUG).find(product => product.name === name)
  if (!dish) throw new Error(`The site doesn't offer "${name}"`)
  return { product_id: dish.id, product_name: name, quantity: 1, total_price: dish.price }
}

/** The kitchen finishes an order, and the customer gets it. */
export async function handOver(page: Page, label: string): Promise<void> {
  for (const status of ['preparing', 'ready', 'completed'] as const)
    await page.within('article', label).click('button', STATUS_LABEL[status].ar)
}

/** A cashier counts the drawer, which holds what it should, and ends the shift. */
export async function countDrawer(
  page: Page,
  { opening, counted }: { readonly opening: string; readonly counted: string },
): Promise<void> {
  await goTo(page, 'shifts')
  await page.click('button', shifts.endShift.ar)
  const closing = page.within('dialog', shifts.endShift.ar)
  await closing.type('textbox', shifts.countedCash.ar, counted)
  await closing.see(`${shifts.cashDifference.ar}\n0.00`)
  await page.press('Enter')
  await page.within('row', counted).see([opening, counted, counted, '0.00'].join('\n'))
}
