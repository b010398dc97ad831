/*
 * Leads a café from having no online account, through publishing a site, to a till full of
 * customers' orders, and photographs the states in between. The test platform plays the customers:
 * it places, changes and cancels orders, and a sync brings each round of this to the till. The
 * order of these rounds makes the cases, such as an order that is paid after it was handed over.
 * Views find an order by its car or table, so these must stay in step with `customersOrder`. Run
 * directly, the file sets up its own platform and café.
 */
import { startTestPlatform, type TestPlatform } from '#main/testing/platform/test-platform.ts'
import { site as labels, textsFor } from '#renderer/online/site-labels.ts'
import { earlierLabels } from '#renderer/restaurant/orders/earlier-orders.ts'
import { orderLabels } from '#renderer/restaurant/orders/order-labels.ts'
import { orderQuestions, type Question } from '#renderer/restaurant/orders/order-questions.ts'
import { PAYMENT_ANSWERS } from '#renderer/restaurant/orders/payment-answers.ts'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { register } from '#renderer/sales/register/register-labels.ts'
import type { Label } from '#renderer/ui/language.ts'
import { environmentForOrdering } from '../window/ordering-platform.ts'
import type { Page } from '../window/page.ts'
import { employ, signIn } from '../window/small-shop.ts'
import { further, route } from './common-views.ts'
import { photographAlone } from './photograph-alone.ts'
import { photograph, type View } from './photographer.ts'
import { settingsSection } from './settings-views.ts'

/**
 * The name becomes part of the picture's file name, so a screen that is taken in two states needs
 * a second name or the later picture would replace the earlier one.
 */
const named = (name: string, view: View): View => ({ ...view, name })

const newSite: View = {
  name: 'online-new-site',
  async open(page, text) {
    await route('online').open(page, text)
    await page.type('textbox', text(textsFor('cafe').nameField), 'Wadi Coffee قهوة الوادي')
    await page.see(text(labels.available))
  },
}

const receivedOrders: View = {
  name: 'settings-received-orders',
  async open(page, text) {
    await settingsSection('mobilePairing').open(page, text)
    // `ADDED` is declared further down, which works because it is read only when the view is
    // opened, after the whole module has run.
    await page.see(ADDED.product_name)
    await page.evaluate(`[...document.querySelectorAll('table')].at(-1).scrollIntoView()`)
  },
}

const orderOf = (car: number, page: Page, text: (label: Label) => string) =>
  page.within('article', text({ en: `Car ${car}`, ar: `سيارة ${car}` }))

/** The newest orders, which come last. */
const newestOrders = (name: string, routeId: 'orders' | 'kitchen', title: Label): View => ({
  name,
  async open(page, text) {
    await route(routeId).open(page, text)
    await page.see(text(title))
    // Car 7 gets this item only by the change that follows the first sync, so seeing it shows that
    // the list is up to date before it is scrolled.
    await orderOf(7, page, text).see(ADDED.product_name)
    await page.evaluate(`[...document.querySelectorAll('article')].at(-1).scrollIntoView()`)
  },
})

const orders = newestOrders('online-orders', 'orders', orderLabels.orders)

/** Those that were placed before the till was connected. */
const earlierOrders = (name: string, routeId: 'orders' | 'kitchen', title: Label): View => ({
  name,
  async open(page, text) {
    await route(routeId).open(page, text)
    await page.see(text(title))
    await page.see(text(earlierLabels.dismissAll))
    await page.evaluate(`document.querySelector('.order-cards > section').scrollIntoView()`)
  },
})

/** The question behind a button of an order; `card` is its car or its table. */
const asked = (name: string, card: number | string, { label, title }: Question): View => ({
  name,
  async open(page, text) {
    await orders.open(page, text)
    // The number 7 becomes "Car 7" or its Arabic form, depending on the language, while a table
    // such as T8 is sought as it stands.
    const order = typeof card === 'number' ? orderOf(card, page, text) : page.within('article', card)
    await order.click('button', text(label))
    await page.see(text(title))
  },
})

/** The order's ticket at the register, which keeps its last line. */
const ticket: View = {
  name: 'online-ticket',
  async open(page, text) {
    await orders.open(page, text)
    await orderOf(6, page, text).click('button', text(orderLabels.openOnlineOrder))
    await page.click('button', text(register.removeLine))
    await page.see(text(payment.orderKeepsLastLine))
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
  // Saved directly rather than typed in, so the next batch starts with an account that has no site
  // yet.
  await page.evaluate(`desktopApi.onlineSite.saveAccount(${JSON.stringify(account)})`)
  await photograph(page, [newSite, further('online-change-account', route('online'), labels.account)])

  const bakery = { code: otherCode, customerId: 'customer-2', slug: 'wadi-bakery', name: 'مخبز الوادي' }
  const coffee = { ...account, slug: 'wadi-coffee', name: 'Wadi Coffee قهوة الوادي' }
  // Each function is put into the text as its source and called there with JSON. The sites must be
  // made one after the other, with the coffee shop last: making a site saves its account, and the
  // last account saved is the one the till goes on with.
  for (const site of [bakery, coffee]) await page.evaluate(`(${makeSiteInPage})(${JSON.stringify(site)})`)
  const sync = () => page.evaluate('desktopApi.onlineOrders.syncNow()')
  const { changed, cancelled, cancelledWhenServed, paidTwice, taken } = customersOrder(platform)
  // The till has to receive the orders as they were placed, so that what follows reaches it as
  // changes to orders it knows.
  await sync()
  // the platform doesn't give out the second one
  platform.misbehave({ kind: 'answer', status: 503, body: {} }, { on: `/claims/${taken}`, times: 1e9 })
  // Cars 9 and 10 are handed over between two syncs: the first has to bring the orders in, and the
  // next one runs when they are already completed.
  await page.evaluate(`(${handOverInPage})([9, 10])`)
  await sync()
  platform.change(changed, { items: [...ORDERED, ADDED], total_amount: 110 })
  // One of these was still to be prepared as far as its fields tell, the other was placed as
  // completed at a table; both were paid or served before the cancellation comes.
  for (const id of [cancelled, cancelledWhenServed]) platform.change(id, { status: 'cancelled' })
  // Car 9 was handed over unpaid above, and its card payment arrives only now, which leads to the
  // question whether cash was taken.
  platform.change(paidTwice, PAID)
  await sync()
  await photograph(page, [
    route('online'),
    further('online-published', route('online'), labels.publish),
    further('online-login', route('online'), labels.newPassword),
    route('voice'),
    settingsSection('mobilePairing'),
    receivedOrders,
    orders,
    asked('online-order-settled', 7, orderQuestions.settle),
    asked('online-no-cash-taken', 9, orderQuestions.noCashTaken),
    asked('online-paid-elsewhere', UNPAID_TABLE, orderQuestions.paidElsewhere),
    asked('online-no-payment', CANCELLED_TABLE, orderQuestions.noPayment),
    asked('online-counted-payment', 4, PAYMENT_ANSWERS.card),
    asked('online-counted-cash', 4, PAYMENT_ANSWERS.cash),
    ticket,
    newestOrders('online-kitchen', 'kitchen', orderLabels.kitchenDisplay),
  ])
  // 3,600,000 ms are one hour, so these orders are dated well before the till's first sync in this
  // run.
  const created_at = new Date(Date.now() - 3_600_000).toISOString()
  // Sixty orders, for cars 10 to 69. Where the number divides by three, `car % 3` is 0 and
  // spreading it adds nothing: car 12 stays without the payment fields, while cars 13 and 14 are
  // paid by card.
  for (let car = 10; car < 70; car++)
    platform.place({ vehicle_number: car, created_at, items: ORDERED, ...(car % 3 && PAID) })
  await sync()
  await photograph(page, [
    earlierOrders('online-earlier-orders', 'orders', orderLabels.orders),
    earlierOrders('online-earlier-kitchen', 'kitchen', orderLabels.kitchenDisplay),
  ])
}

type NewSite = Readonly<Record<'code' | 'customerId' | 'slug' | 'name', string>>

/** Serialized and run in the page, so it must not use outer variables. */
async function makeSiteInPage({ code, customerId, slug, name }: NewSite): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  // `provision` is given no account, so the one that the site belongs to has to be saved first.
  await desktopApi.onlineSite.saveAccount({ code, customerId })
  await desktopApi.onlineSite.provision({ slug, name })
}

/** Serialized and run in the page, so it must not use outer variables. */
async function handOverInPage(cars: readonly number[]): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  // An order without a car counts as car 0, which is not among the cars asked for, so orders at
  // tables are left alone. The statuses are set one by one, each awaited, to take the order
  // through the stages in their sequence.
  for (const { id, destination } of await desktopApi.restaurantOrders.listOpen())
    if (cars.includes(destination?.vehicleNumber ?? 0))
      for (const status of ['preparing', 'ready', 'completed'] as const)
        await desktopApi.restaurantOrders.setStatus(id, status)
}

const ORDERED = [
  { product_name: 'كركديه بارد', quantity: 3, total_price: 42, manual_addition: 'بدون سكر' },
  { product_name: 'Halloumi sandwich', quantity: 1, total_price: 23 },
]
/**
 * It is also the text that the views wait for, so no order may contain it from the start.
 */
const ADDED = { product_name: 'كيكة التمر', quantity: 2, total_price: 35, manual_addition: 'شمعة' }

const SERVED = { orderType: 'dine-in', status: 'completed', items: ORDERED }
const UNPAID_TABLE = 'T8'
const CANCELLED_TABLE = 'T11'
const PAID = { payment_status: 'paid', payment_method: 'card' }

/** Returns the orders that are sold at once, by what happens to them afterwards. */
function customersOrder(platform: TestPlatform) {
  // This order and the next ones up to car 6 are not returned, since nothing on the platform
  // changes them later; the views find them by table or car.
  platform.place({ ...SERVED, table_name: UNPAID_TABLE })
  platform.place({ vehicle_number: 3, items: ORDERED })
  platform.place({ vehicle_number: 4, payment_status: 'paid', payment_method: 'apple_pay' })
  // Claimed for another device before this till has synced for the first time.
  platform.claim(platform.place({ vehicle_number: 5 }), platform.newDevice())
  platform.place({ vehicle_number: 6, total_amount: 9 }) // with a discount
  return {
    changed: platform.place({ ...PAID, vehicle_number: 7, items: ORDERED, notes: 'الباب الخلفي' }),
    cancelled: platform.place({ ...PAID, vehicle_number: 8 }),
    cancelledWhenServed: platform.place({ ...SERVED, table_name: CANCELLED_TABLE }),
    paidTwice: platform.place({ vehicle_number: 9 }),
    taken: platform.place({ vehicle_number: 10 }),
  }
}

// These alone, in a new café: `node tools/screenshots/online-views.ts`
if (import.meta.main) {
  // This block has to stay at the end of the module: it runs at once, and what it calls reads the
  // constants above. The platform is disposed of when the block ends, after the application that
  // uses it has closed.
  await using platform = await startTestPlatform({ durable: true })
  const photographShop = async (page: Page) => {
    await employ(page)
    await signIn(page)
    await photographOnline(page, platform)
  }
  await photographAlone('cafe', photographShop, folder => environmentForOrdering(platform, folder))
}
