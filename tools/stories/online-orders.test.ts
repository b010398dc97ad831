import { expect, test } from 'vitest'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { startTestPlatform, type TestPlatform } from '#main/testing/platform/test-platform.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { earlierLabels, PLACED_BEFORE_LABEL } from '#renderer/restaurant/orders/earlier-orders.ts'
import { orderLabels, STATUS_LABEL } from '#renderer/restaurant/orders/order-labels.ts'
import { orderQuestions } from '#renderer/restaurant/orders/order-questions.ts'
import { PAYMENT_ANSWERS } from '#renderer/restaurant/orders/payment-answers.ts'
import { cafeRegister } from '#renderer/restaurant/register/cafe-register-labels.ts'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { register } from '#renderer/sales/register/register-labels.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { startApplication } from '../window/application.ts'
import { goTo } from '../window/go-to.ts'
import { environmentFor, onboardDevice } from '../window/onboarded-device.ts'
import { countDrawer, handOver, openOrderingSite, ordered } from '../window/online-cafe.ts'
import { environmentForOrdering } from '../window/ordering-platform.ts'
import type { Page } from '../window/page.ts'
import { employ, signIn } from '../window/small-shop.ts'

/** Of the demo menu. */
const ITEM = 'كابتشينو'
const CAR = 'طلب سيارة #1 · سيارة 4'
const TABLE = 'طاولة 7 #2'
/** The product as which dishes are sold that the catalog doesn't know. */
const UNMATCHED = 'أصناف المنصة'

test('a new café opens its ordering site, and its first customers order, are served and pay', async () => {
  await using gateway = await startTestGateway()
  await using platform = await startTestPlatform({ durable: true })
  const folder = temporaryFolder()
  const environment = { ...environmentForOrdering(platform, folder), ...environmentFor(gateway) }
  await using application = await startApplication({ folder, environment, track: 'cafe' })
  const { page } = application
  await employ(page)
  await signIn(page)
  await onboardDevice(page, gateway)
  await openOrderingSite(page, platform)

  // a car: it is cooked and handed over, which means that it was paid in cash
  const items = [ordered(platform, ITEM)]
  const car = platform.place({ vehicle_number: 4, items })
  await signIn(page, 'huda')
  await page.evaluate('desktopApi.shifts.start({ openingCash: 200 })')
  await goTo(page, 'kitchen')
  await page.within('article', CAR).see(ITEM)
  await handOver(page, CAR)
  await expect.poll(() => platform.order(car).invoices).toMatchObject([{ paymentMethods: ['cash'] }])

  // a table: the cashier, who may change no prices and give no discount, collects at the platform's
  const table = platform.place({
    orderType: 'dine-in',
    table_name: '7',
    items: [{ ...items[0], total_price: 15 }],
    total_amount: 13,
  })
  await goTo(page, 'orders')
  await page.within('article', TABLE).click('button', orderLabels.openOnlineOrder.ar)
  await page.click('button', register.removeLine.ar)
  await page.see(payment.orderKeepsLastLine.ar)
  await page.within('status', common.total.ar).see('13.00')
  await page.click('button', cafeRegister.pay.ar)
  await page.click('button', payment.completeSale.ar)
  await page.see('INV-000002')
  await expect
    .poll(() => platform.order(table).invoices)
    .toMatchObject([{ totalCents: 1300, paidCents: 1300 }])
  await expect.poll(() => gateway.invoices('production').length).toBe(2)

  // two more cars are handed over while the cashier has their tickets open: one customer pays by card, the other in cash
  for (const [vehicle, pays] of [
    [21, 'card'],
    [22, 'cash'],
  ] as const) {
    const order = platform.place({ vehicle_number: vehicle, items })
    const label = `سيارة ${vehicle}`
    await goTo(page, 'orders')
    await page.within('article', label).click('button', orderLabels.openOnlineOrder.ar)
    await page.within('status', common.total.ar).see('18.00')
    await goTo(page, 'kitchen')
    await handOver(page, label)
    await page.evaluate('desktopApi.onlineOrders.syncNow()')
    expect(platform.order(order).invoices).toEqual([])
    await goTo(page, 'register')
    if (pays === 'card') {
      await page.click('button', cafeRegister.pay.ar)
      await page.click('button', common.card.ar)
      await page.click('button', payment.completeSale.ar)
    } else await page.click('button', cafeRegister.clear.ar)
    await expect.poll(() => platform.order(order).invoices).toMatchObject([{ paymentMethods: [pays] }])
  }

  // a third pays online, which the register says before anybody charges a card; what was added is still to be paid
  const paidOnline = platform.place({ vehicle_number: 23, items })
  await goTo(page, 'orders')
  await page.within('article', 'سيارة 23').click('button', orderLabels.openOnlineOrder.ar)
  const cart = page.within('complementary', cafeRegister.cart.ar)
  await cart.see('سيارة 23')
  await page.click('button', 'قهوة عربية 12.00 مشروبات ساخنة')
  await cart.see('30.00')
  await goTo(page, 'orders')
  await page.within('article', 'سيارة 23').click('button', orderLabels.openOnlineOrder.ar)
  await cart.see('30.00')
  await page.click('button', cafeRegister.pay.ar)
  await page.see(payment.completePayment.ar)
  platform.change(paidOnline, { payment_status: 'paid', payment_method: 'card' })
  await cart.see(payment.takeNoMoney.ar)
  await page.click('button', payment.keepAdded.ar)
  await page.within('status', common.total.ar).see('12.00')
  await page.click('button', cafeRegister.clear.ar)
  await cookWhilePaying(page, platform)
  await putAwayEarlierOrders(page, platform)

  // staff have entered a table's order at the register by hand
  platform.place({ orderType: 'dine-in', table_name: 'T9', status: 'completed', items })
  await page.within('article', 'T9').click('button', orderLabels.paidElsewhere.ar)
  await page
    .within('dialog', orderQuestions.paidElsewhere.title.ar)
    .click('button', orderLabels.paidElsewhere.ar)
  await page.gone('T9')
  // another table has eaten, cancels on its phone and leaves
  const left = platform.place({ orderType: 'dine-in', table_name: 'T10', status: 'completed', items })
  await page.within('article', 'T10').see(orderLabels.paidElsewhere.ar)
  platform.change(left, { status: 'cancelled' })
  await page.within('article', 'T10').click('button', orderLabels.noPayment.ar)
  await page.within('dialog', orderQuestions.noPayment.title.ar).click('button', orderLabels.noPayment.ar)
  await page.gone('T10')
  // a customer has paid by a method unknown until now
  const byPhone = { vehicle_number: 24, items, payment_status: 'paid', payment_method: 'apple_pay' }
  const paidByPhone = platform.place(byPhone)
  await page.within('article', 'سيارة 24').click('button', common.card.ar)
  await page.within('dialog', PAYMENT_ANSWERS.card.title.ar).click('button', common.card.ar)
  await expect.poll(() => platform.order(paidByPhone).invoices).toMatchObject([{ paymentMethods: ['card'] }])
  // the drawer holds what it began with, and the cash of the first car, the table and the car that paid in cash
  await countDrawer(page, { opening: '200.00', counted: '249.00' })
})

/** Orders from before the till was connected may have been made. They leave at once, and the unpaid one stays due. */
async function putAwayEarlierOrders(page: Page, platform: TestPlatform): Promise<void> {
  const created_at = new Date(Date.now() - 3_600_000).toISOString()
  platform.place({ vehicle_number: 31, created_at })
  platform.place({ vehicle_number: 32, created_at, payment_status: 'paid', payment_method: 'card' })
  platform.place({ vehicle_number: 33 })
  await goTo(page, 'kitchen')
  const earlier = page.within('region', PLACED_BEFORE_LABEL.connection.ar)
  for (const car of [31, 32]) await earlier.see(`سيارة ${car}`)
  await page.within('article', 'سيارة 33').see(STATUS_LABEL.preparing.ar)
  await earlier.click('button', `${earlierLabels.dismissAll.ar} 2`)
  await page.gone(PLACED_BEFORE_LABEL.connection.ar)
  await goTo(page, 'orders')
  await page.within('article', 'سيارة 31').see(orderLabels.openOnlineOrder.ar)
  await page.gone('سيارة 32')
}

/** The customer pays online in the middle of cooking, orders more after that, and the kitchen misses nothing. */
async function cookWhilePaying(page: Page, platform: TestPlatform): Promise<void> {
  const soup = { product_name: 'شوربة عدس', quantity: 2, total_price: 20, manual_addition: 'بدون بصل' }
  const cake = { product_name: 'كيكة التمر', quantity: 1, total_price: 12 }
  const order = platform.place({ vehicle_number: 12, items: [soup], notes: 'الباب الخلفي' })
  const card = page.within('article', 'سيارة 12')
  const seeOrder = async () => {
    for (const text of ['شوربة عدس', 'بدون بصل', 'الباب الخلفي']) await card.see(text)
  }
  await goTo(page, 'kitchen')
  await seeOrder()
  await card.click('button', STATUS_LABEL.preparing.ar)
  platform.change(order, { payment_status: 'paid', payment_method: 'card' })
  await expect.poll(() => platform.order(order).invoices).toHaveLength(1)
  await goTo(page, 'orders')
  await goTo(page, 'kitchen') // loads the orders anew
  await card.see(common.paid.ar)
  await seeOrder()
  await card.gone(UNMATCHED)

  for (const status of ['ready', 'completed'] as const) await card.click('button', STATUS_LABEL[status].ar)
  platform.change(order, { items: [soup, cake] })
  await card.see(orderLabels.addedLater.ar)
  await handOver(page, 'سيارة 12')

  // a customer who goes away meanwhile leaves the display once the cook has seen it
  const given = platform.place({ vehicle_number: 13, items: [soup] })
  const stopped = page.within('article', 'سيارة 13')
  await stopped.click('button', STATUS_LABEL.preparing.ar)
  await stopped.see(STATUS_LABEL.ready.ar)
  platform.change(given, { status: 'cancelled' })
  await stopped.click('button', orderLabels.dismiss.ar)
  await page.gone('سيارة 13')

  await goTo(page, 'orders')
  await card.see('+12.00')
  await card.gone(orderLabels.openOnlineOrder.ar)
  await card.click('button', orderLabels.settled.ar)
  await page.within('dialog', orderQuestions.settle.title.ar).click('button', orderLabels.settled.ar)
  await page.gone('سيارة 12')
}
