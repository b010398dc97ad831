/*
 * Takes a dine-in order in a hosted café while the page's requests are held back or fail, and
 * checks that neither the table nor an item is lost. The test prepares table and goods first, then
 * replaces fetch in the page, so that item options wait for a promise the test resolves by hand.
 * Between tapping an item and resolving that promise it leaves the register and comes back. The
 * paid invoice finally shows whether the table was kept.
 */
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { DATABASE_FILE_NAME } from '#main/runtime/database/database-file.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { UNSPLIT, writeTrackState } from '#main/tracks/track-state.ts'
import { orderLabels } from '#renderer/restaurant/orders/order-labels.ts'
import { cafeRegister, optionChooser } from '#renderer/restaurant/register/cafe-register-labels.ts'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { goTo } from '../window/go-to.ts'
import { startHostedShop, stockedPage } from '../window/hosted-shop.ts'

const SALTED = 'مملحة'

test('an order in a hosted café keeps its table and its last item, however slow the answers', async () => {
  const folder = temporaryFolder()
  // Has to be written before the shop starts on this folder, as the café's pages are needed from
  // the start.
  writeTrackState(join(folder, DATABASE_FILE_NAME), { ...UNSPLIT, nextTrack: 'cafe' })
  await using shop = await startHostedShop({ folder })
  await using browser = await shop.openBrowser()
  const page = await stockedPage(browser)
  await page.evaluate(`desktopApi.tables.saveTable({ code: 'T4' })`)
  await page.evaluate(`(${offerSalted})('${SALTED}')`)
  await page.reload()
  await goTo(page, 'register')
  // The table is chosen while its list can still be loaded; from holdAnswers on, that request
  // fails.
  await page.choose('combobox', cafeRegister.table.ar, 'T4')

  // the items are still looked up when the register is left, even twice
  await page.evaluate(`(${holdAnswers})()`)
  const lookIntoKitchen = async () => {
    await goTo(page, 'kitchen')
    await page.see(orderLabels.noOrders.ar)
    await goTo(page, 'register')
    await page.find('button', cafeRegister.pay.ar)
  }
  const tapAndLeave = async (item: string) => {
    // Each item gets a promise of its own, or the one already resolved would let its answer
    // through at once. The void keeps the promise from being the result of the evaluation.
    await page.evaluate('void (held = Promise.withResolvers())')
    await page.click('button', item)
    await lookIntoKitchen()
  }
  await tapAndLeave('لبنة 9.00 ألبان وأجبان')
  await lookIntoKitchen()
  await page.evaluate('held.resolve()')
  await page.within('status', common.total.ar).see('9.00')
  await tapAndLeave('زبدة غير مملحة 13.50 ألبان وأجبان')
  await page.evaluate('held.resolve()')
  await page.click('button', `${SALTED} +1.00`)
  await page.click('button', optionChooser.addToCart.ar)
  // 9.00 for the first item, 13.50 for the butter and 1.00 for its option make 23.50.
  await page.within('status', common.total.ar).see('23.50')
  await tapAndLeave('جبن حلوم 18.75 ألبان وأجبان')
  // Payment is asked for twice while the last item is still held. The dialog must show 23.50 +
  // 18.75 = 42.25, so it has to include that item.
  await page.click('button', cafeRegister.pay.ar)
  await page.click('button', cafeRegister.pay.ar)
  await page.evaluate('held.resolve()')
  await page.within('dialog', payment.completePayment.ar).see('42.25')
  await page.press('Enter')
  await page.see(cafeRegister.invoiceCreated.ar)
  // The folder is new, so the first invoice listed is the one just made. Its notes are read from
  // the single invoice, not from the list.
  const notes = `desktopApi.sales.listInvoices({}).then(({ items }) => desktopApi.sales.get(items[0].id)).then(({ notes }) => notes)`
  expect(await page.evaluate(notes)).toBe('[dine-in][T4]')
})

/** Serialized and run in the page: butter gets an option, at 1.00. */
async function offerSalted(name: string): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { modifiers, products } = desktopApi
  const { id } = await modifiers.saveGroup({ name, options: [{ name, price: 1 }] })
  const butter = (await products.list({ search: 'BUTTER-2' })).items[0]
  await modifiers.setProductGroups(butter?.id ?? '', [id])
}

/** Serialized and run in the page: an item's options come once `held` is resolved, and the list of tables never does. */
function holdAnswers(): void {
  // The result is globalThis itself, so page.held is the same global that the test replaces for
  // each item.
  const page = Object.assign(globalThis, { held: Promise.withResolvers<void>() })
  const connected = fetch
  globalThis.fetch = async (address, request) => {
    // A request without a body becomes the text 'undefined', which matches neither name below.
    const body = String(request?.body)
    if (body.includes('tables:list')) throw new TypeError('Failed to fetch')
    // The promise is read when the request is made, so a later replacement of held doesn't affect
    // a request that already waits. The request itself is sent only after the release.
    if (body.includes('modifiers:get-product-modifiers')) await page.held.promise
    return connected(address, request)
  }
}
