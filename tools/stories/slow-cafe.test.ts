import { join } from 'node:path'
import { expect, test } from 'vitest'
import { DATABASE_FILE_NAME } from '#main/runtime/database/database-file.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { UNSPLIT, writeTrackState } from '#main/tracks/track-state.ts'
import { orderLabels } from '#renderer/restaurant/orders/order-labels.ts'
import { cafeRegister } from '#renderer/restaurant/register/cafe-register-labels.ts'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { goTo } from '../window/go-to.ts'
import { startHostedShop, stockedPage } from '../window/hosted-shop.ts'

test('an order in a hosted café keeps its table and its last item, however slow the answers', async () => {
  const folder = temporaryFolder()
  writeTrackState(join(folder, DATABASE_FILE_NAME), { ...UNSPLIT, nextTrack: 'cafe' })
  await using shop = await startHostedShop({ folder })
  await using browser = await shop.openBrowser()
  const page = await stockedPage(browser)
  await page.evaluate(`desktopApi.tables.saveTable({ code: 'T4' })`)
  await page.reload()
  await goTo(page, 'register')
  await page.choose('combobox', cafeRegister.table.ar, 'T4')

  // the item is still looked up when the register is left
  await page.evaluate(`(${slowDown})()`)
  await page.click('button', 'لبنة 9.00 ألبان وأجبان')
  await goTo(page, 'kitchen')
  await page.see(orderLabels.noOrders.ar)
  await goTo(page, 'register')
  await page.within('status', common.total.ar).see('9.00')
  await page.click('button', 'جبن حلوم 18.75 ألبان وأجبان')
  await page.click('button', cafeRegister.pay.ar)
  await page.click('button', cafeRegister.pay.ar)
  await page.within('dialog', payment.completePayment.ar).see('27.75')
  await page.press('Enter')
  await page.see(cafeRegister.invoiceCreated.ar)
  const notes = `desktopApi.sales.listInvoices({}).then(({ items }) => desktopApi.sales.get(items[0].id)).then(({ notes }) => notes)`
  expect(await page.evaluate(notes)).toBe('[dine-in][T4]')
})

/** Serialized and run in the page: an item's options come late, and the list of tables never does. */
function slowDown(): void {
  const connected = fetch
  globalThis.fetch = async (address, request) => {
    const body = String(request?.body)
    if (body.includes('tables:list')) throw new TypeError('Failed to fetch')
    if (body.includes('modifiers:get-product-modifiers'))
      await new Promise(resolve => setTimeout(resolve, 1500))
    return connected(address, request)
  }
}
