import { join } from 'node:path'
import { installTestSecretTool } from '#host/test-secret-tool.ts'
import { startTestPlatform, type TestPlatform } from '#main/testing/platform/test-platform.ts'
import { site as labels, textsFor } from '#renderer/online/site-labels.ts'
import { settings } from '#renderer/settings/section-labels.ts'
import { settingsFields } from '#renderer/settings/settings-labels.ts'
import type { Page } from '../window/page.ts'
import { fillCafe } from '../window/small-cafe.ts'
import { employ, signIn } from '../window/small-shop.ts'
import { further, route } from './common-views.ts'
import { photographAlone } from './photograph-alone.ts'
import { photograph, type View } from './photographer.ts'

const named = (name: string, view: View): View => ({ ...view, name })

const newSite: View = {
  name: 'online-new-site',
  async open(page, text) {
    await route('online').open(page, text)
    await page.type('textbox', text(textsFor('cafe').nameField), 'Wadi Coffee قهوة الوادي')
    await page.see(text(labels.available))
  },
}
const mobileSettings: View = {
  name: 'settings-mobile',
  async open(page, text) {
    await route('settings').open(page, text)
    await page
      .within('group', text(settingsFields.settingsTitle))
      .click('button', text(settings.mobilePairing))
  },
}

/** Photographs a café on its way to a site with orders. */
export async function photographOnline(page: Page, platform: TestPlatform): Promise<void> {
  await photograph(page, [
    named('online-account', route('online')),
    named('voice-without-site', route('voice')),
    named('settings-mobile-empty', mobileSettings),
  ])
  const account = { code: platform.newAccountCode(), customerId: 'customer-1' }
  const other = { code: platform.newAccountCode('customer-2'), customerId: 'customer-2' }
  await page.evaluate(`desktopApi.onlineSite.saveAccount(${JSON.stringify(account)})`)
  await photograph(page, [newSite, further('online-open-account', route('online'), labels.account)])

  await page.evaluate(`(${makeSitesInPage})(${JSON.stringify([other, account])})`)
  receiveOrders(platform)
  await page.evaluate('desktopApi.onlineOrders.syncNow()')
  await photograph(page, [
    route('online'),
    further('online-published', route('online'), labels.publish),
    further('online-login', route('online'), labels.newPassword),
    route('voice'),
    mobileSettings,
    named('online-orders', route('orders')),
  ])
}

/** Serialized and run in the page, so it must not use outer variables. */
async function makeSitesInPage(accounts: { code: string; customerId: string }[]): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { onlineSite } = desktopApi
  const names = [
    { slug: 'wadi-bakery', name: 'مخبز الوادي' },
    { slug: 'wadi-coffee', name: 'Wadi Coffee قهوة الوادي' },
  ]
  for (const [index, account] of accounts.entries()) {
    await onlineSite.saveAccount(account)
    const name = names[index]
    if (name) await onlineSite.provision(name)
  }
}

function receiveOrders(platform: TestPlatform): void {
  const items = [
    { product_name: 'كركديه بارد', quantity: 3, unit_price: 14, total_price: 42 },
    { product_name: 'Halloumi sandwich', quantity: 1, unit_price: 23, total_price: 23 },
  ]
  platform.place({ vehicle_number: 3, items })
  platform.place({ orderType: 'dine-in', table_name: 'طاولة 7' })
  platform.place({ vehicle_number: 5, payment_status: 'paid' })
}

// `node tools/screenshots/online-views.ts`
if (import.meta.main) {
  await using platform = await startTestPlatform()
  const photographShop = async (page: Page) => {
    await employ(page)
    await signIn(page)
    await fillCafe(page)
    await photographOnline(page, platform)
  }
  await photographAlone('cafe', [], photographShop, folder => ({
    ...installTestSecretTool(join(folder, 'keyring')).environment,
    ORBIPOS_ORDERS_URL: platform.url,
  }))
}
