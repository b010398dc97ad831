/*
 * Cuts a café off from its ordering platform while four orders are handed over for cash, and lets
 * each customer change the order meanwhile. Once the connection is back, the platform must receive
 * the four sales as they happened, and staff settle each difference by hand. The test platform
 * plays the customers and the network, while the page plays the staff. Each settlement moves cash,
 * so the count of the drawer at the end checks them together.
 */
import { expect, test } from 'vitest'
import { startTestPlatform } from '#main/testing/platform/test-platform.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { shifts } from '#renderer/cashdesk/shift-labels.ts'
import { orderLabels, PAYMENT_LABEL } from '#renderer/restaurant/orders/order-labels.ts'
import { orderQuestions } from '#renderer/restaurant/orders/order-questions.ts'
import { cafeRegister } from '#renderer/restaurant/register/cafe-register-labels.ts'
import { returnsLabels } from '#renderer/returns/returns-labels.ts'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { startApplication } from '../window/application.ts'
import { goTo } from '../window/go-to.ts'
import { countDrawer, handOver, openOrderingSite, ordered } from '../window/online-cafe.ts'
import { environmentForOrdering } from '../window/ordering-platform.ts'
import type { Page } from '../window/page.ts'
import { employ, signIn } from '../window/small-shop.ts'

/** Of the demo menu, at 18.00, 20.00 and 12.00. */
const [CAPPUCCINO, ICED_LATTE, COFFEE] = ['كابتشينو', 'آيس لاتيه', 'قهوة عربية']

/**
 * Each key says what the customer does during the outage. The labels must match the vehicle
 * numbers ordered below, because the cards are found by them.
 */
const CARS = { cancels: 'سيارة 21', paysOnline: 'سيارة 22', drops: 'سيارة 23', adds: 'سيارة 24' }

test('what is handed over in an outage is in the drawer, and what customers change meanwhile is settled with them', async () => {
  await using platform = await startTestPlatform({ durable: true })
  const folder = temporaryFolder()
  const environment = environmentForOrdering(platform, folder)
  await using application = await startApplication({ folder, environment, track: 'cafe' })
  const { page } = application
  await employ(page)
  await signIn(page)
  await openOrderingSite(page, platform)
  await goTo(page, 'shifts')
  await page.click('button', shifts.startShift.ar)
  await page.type('textbox', shifts.openingCash.ar, '100')
  await page.press('Enter')
  await page.find('button', shifts.endShift.ar)

  // 18.00 + 20.00 make the 38.00 that is expected on each card.
  const items = [ordered(platform, CAPPUCCINO), ordered(platform, ICED_LATTE)]
  const order = (vehicle_number: number) => platform.place({ vehicle_number, items })
  const [cancels, paysOnline, drops, adds] = [order(21), order(22), order(23), order(24)]

  // the waiter has no drawer, so the cash goes to the only one that is open
  await signIn(page, 'huda')
  await goTo(page, 'kitchen')
  // The orders must have arrived before the network goes, since the kitchen couldn't learn of them
  // afterwards.
  for (const car of Object.values(CARS)) await page.within('article', car).see('38.00')
  platform.misbehave({ kind: 'hang-up' }, { times: Infinity })
  // Failing requests alone would leave connections that are already open, and changes could still
  // arrive through them.
  platform.dropSockets()
  for (const car of Object.values(CARS)) {
    await handOver(page, car)
    await page.gone(car) // until then, a tap on the next card can come while the cards move, and is ignored
  }
  // The changes come after the handover, when the café has already taken 38.00 for each car and
  // can't hear of them.
  platform.change(cancels, { status: 'cancelled' })
  platform.change(paysOnline, { payment_status: 'paid', payment_method: 'card' })
  // The cappuccino stays and the iced latte goes, which later shows as -20.00.
  platform.change(drops, { items: items.slice(0, 1) })
  platform.change(adds, { items: [...items, ordered(platform, COFFEE)] })

  await signIn(page)
  await goTo(page, 'orders')
  // The cards still show the full price, taken in cash, because none of the changes has come
  // through.
  for (const car of Object.values(CARS))
    await page.within('article', car).see(`38.00\n${PAYMENT_LABEL['taken in cash'].ar}`)
  // The platform has to answer again before the sockets are dropped, or the new connection would
  // fail like the old one.
  platform.behave()
  platform.dropSockets() // the café notices at once that the network is back
  const sale = { totalCents: 3800, paymentMethods: ['cash'] }
  const invoices = () => platform.orders.map(({ invoices }) => invoices)
  // Each order must have exactly one invoice, the cancelled one included: the sale took place and
  // is corrected afterwards, not left out.
  await expect.poll(invoices).toMatchObject([[sale], [sale], [sale], [sale]])
  await goTo(page, 'shifts')
  // Four times 38.00 is 152.00, before any correction.
  await page.see(`${shifts.cashSales.ar}\n152.00`)

  // The numbers are read from the platform, which has them by now because the poll above has
  // waited for them.
  const invoiceOf = (orderId: string) => platform.order(orderId).invoices[0]?.invoiceNumber ?? ''
  await goTo(page, 'orders')
  await page.within('article', CARS.cancels).see(orderLabels.cancelledAfterInvoice.ar)
  await takeBack(page, invoiceOf(cancels), [CAPPUCCINO, ICED_LATTE], '38.00')
  await settle(page, CARS.cancels)

  // This customer paid online, so no cash was taken at the handover. Saying so takes 38.00 out of
  // what the drawer should hold.
  await page.within('article', CARS.paysOnline).click('button', orderLabels.noCashTaken.ar)
  await page.within('dialog', orderQuestions.noCashTaken.title.ar).click('button', orderLabels.noCashTaken.ar)
  await page.gone(CARS.paysOnline)

  await page.within('article', CARS.drops).see('-20.00')
  // The dropped latte alone is returned; the rest of the invoice stands.
  await takeBack(page, invoiceOf(drops), [ICED_LATTE], '20.00')
  await settle(page, CARS.drops)

  await page.within('article', CARS.adds).see(orderLabels.addedLater.ar)
  // The added coffee is handed over first and then sold at the register for 12.00 as a sale of its
  // own, since the first invoice is already issued.
  await handOver(page, CARS.adds)
  await goTo(page, 'register')
  await page.click('button', `${COFFEE} 12.00 مشروبات ساخنة`)
  await page.click('button', cafeRegister.pay.ar)
  await page.click('button', payment.completeSale.ar)
  await page.see('INV-000007')
  await settle(page, CARS.adds)
  await page.see(orderLabels.noOrders.ar)

  // 100 + 152 - 38 for the cancelled order - 38 paid online - 20 for the latte + 12 for the coffee
  // = 168.
  await countDrawer(page, { opening: '100.00', counted: '168.00' })
})

/** The customer brings the dishes back and gets their money. */
async function takeBack(
  page: Page,
  invoice: string,
  dishes: readonly string[],
  amount: string,
): Promise<void> {
  await goTo(page, 'returns')
  await page.within('group', returnsLabels.title.ar).click('button', returnsLabels.tabSales.ar)
  await page.within('row', invoice).click('button', returnsLabels.createReturn.ar)
  const form = page.within('dialog', returnsLabels.salesReturnTitle.ar)
  // The highest quantity in the box's name is 1, as each dish was ordered once.
  for (const dish of dishes) await form.type('textbox', `${dish} (${common.maxQty.ar} 1)`, '1')
  await form.type('textbox', common.reason.ar, 'غيّر العميل طلبه')
  // The form must offer cash and the expected amount before Enter confirms the return.
  await form.see(`${returnsLabels.handBackCash.ar}\n${amount}`)
  await page.press('Enter')
  await page.see(returnsLabels.returned.ar)
}

async function settle(page: Page, car: string): Promise<void> {
  await goTo(page, 'orders')
  await page.within('article', car).click('button', orderLabels.settled.ar)
  // The dialog's button has the same text as the one on the card, so the click is limited to the
  // dialog.
  await page.within('dialog', orderQuestions.settle.title.ar).click('button', orderLabels.settled.ar)
  await page.gone(car)
}
