import { startTestPlatform, type TestPlatform } from '#main/testing/platform/test-platform.ts'
import { site as labels, textsFor } from '#renderer/online/site-labels.ts'
import { environmentForOrdering } from '../window/ordering-platform.ts'
import type { Page } from '../window/page.ts'
import { employ, signIn } from '../window/small-shop.ts'
import { further, route } from './common-views.ts'
import { photographAlone } from './photograph-alone.ts'
import { photograph, type View } from './photographer.ts'
import { settingsSection } from './settings-views.ts'

const named = (name: string, view: View): View => ({ ...view, name })

const newSite: View = {
  name: 'online-new-site',
  async open(page, text) {
    await route('online').open(page, text)
    await page.type('textbox', text(textsFor('cafe').nameField), 'Wadi Coffee قهوة الوادي')
    await page.see(text(labels.available))
  },
}

/** The newest orders, which come last. */
const orders: View = {
  name: 'online-orders',
  async open(page, text) {
    await route('orders').open(page, text)
    await page.within('article', 'سيارة 6').see('11.50')
    await page.evaluate(`[...document.querySelectorAll('article')].at(-1).scrollIntoView()`)
  },
}

/** Photographs a café on its way to an ordering site with orders. */
export async function photographOnline(page: Page, platform: TestPlatform): Promise<void> {
  await photograph(page, [
    named('online-account', route('online')),
    named('voice-without-site', route('voice')),
    named('settings-mobile-empty', settingsSection('mobilePairing')),
  ])
  const [ownCode, otherCode] = [platform.newAccountCode(), platform.newAccountCode('customer-2')]
  const account = { code: ownCode, customerId: 'customer-1' }
  await page.evaluate(`desktopApi.onlineSite.saveAccount(${JSON.stringify(account)})`)
  await photograph(page, [newSite, further('online-change-account', route('online'), labels.account)])

  const bakery = { code: otherCode, customerId: 'customer-2', slug: 'wadi-bakery', name: 'مخبز الوادي' }
  const coffee = { ...account, slug: 'wadi-coffee', name: 'Wadi Coffee قهوة الوادي' }
  for (const site of [bakery, coffee]) await page.evaluate(`(${makeSiteInPage})(${JSON.stringify(site)})`)
  customersOrder(platform)
  await page.evaluate('desktopApi.onlineOrders.syncNow()')
  await photograph(page, [
    route('online'),
    further('online-published', route('online'), labels.publish),
    further('online-login', route('online'), labels.newPassword),
    route('voice'),
    settingsSection('mobilePairing'),
    orders,
  ])
}

type NewSite = Readonly<Record<'code' | 'customerId' | 'slug' | 'name', string>>

/** Serialized and run in the page, so it must not use outer variables. */
async function makeSiteInPage({ code, customerId, slug, name }: NewSite): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  await desktopApi.onlineSite.saveAccount({ code, customerId })
  await desktopApi.onlineSite.provision({ slug, name })
}

function customersOrder(platform: TestPlatform): void {
  const items = [
    { product_name: 'كركديه بارد', quantity: 3, unit_price: 14, total_price: 42 },
    { product_name: 'Halloumi sandwich', quantity: 1, unit_price: 23, total_price: 23 },
  ]
  platform.place({ vehicle_number: 3, items })
  platform.place({ vehicle_number: 4, payment_status: 'paid' }) // how isn't said
  platform.claim(platform.place({ vehicle_number: 5 }), platform.newDevice())
  platform.place({ vehicle_number: 6 })
}

// These alone, in a new café: `node tools/screenshots/online-views.ts`
if (import.meta.main) {
  await using platform = await startTestPlatform({ durable: true })
  const photographShop = async (page: Page) => {
    await employ(page)
    await signIn(page)
    await photographOnline(page, platform)
  }
  await photographAlone('cafe', photographShop, folder => environmentForOrdering(platform, folder))
}
