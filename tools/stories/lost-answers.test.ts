import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { purchases } from '#renderer/procurement/purchase-labels.ts'
import { returnsLabels } from '#renderer/returns/returns-labels.ts'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { register } from '#renderer/sales/register/register-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { ADMINISTRATOR, startHostedShop } from '../window/hosted-shop.ts'
import type { Page } from '../window/page.ts'
import { buyAndReturn, DAIRY_PURCHASE } from '../window/shop-buying.ts'
import { stockShelves } from '../window/small-shop.ts'

const CREATE_RETURN = returnsLabels.createReturn.ar

test('a return or a sale whose answer a browser never gets is made once', async () => {
  await using shop = await startHostedShop({ folder: temporaryFolder() })
  await using browser = await shop.openBrowser()
  const { page } = browser
  await page.find('button', 'تسجيل الدخول')
  await page.evaluate(`desktopApi.auth.login(${JSON.stringify(ADMINISTRATOR)})`)
  await stockShelves(page)
  await buyAndReturn(page)
  await page.reload()
  await page.click('button', getShellRoute('returns').label.ar)
  const tabs = page.within('group', returnsLabels.title.ar)

  // a supplier's return keeps its request key, though the screen reads the purchase anew at each opening
  await tabs.click('button', returnsLabels.tabPurchases.ar)
  const toSupplier = page.within('dialog', `${purchases.purchaseReturn.ar} ${DAIRY_PURCHASE}`)
  const openPurchase = () => page.within('row', DAIRY_PURCHASE).click('button', CREATE_RETURN)
  const labneh = (left: number) => `لبنة (${common.maxQty.ar} ${left})`
  await openPurchase()
  await toSupplier.type('textbox', labneh(48), '2')
  await sendAndLoseAnswer(page)
  await toSupplier.see(returnsLabels.mayBeReturned.ar)
  await toSupplier.click('button', common.cancel.ar)
  await openPurchase()
  await toSupplier.click('button', CREATE_RETURN)

  // changed before it is sent again, it is refused, and the next return starts afresh
  await openPurchase()
  await toSupplier.type('textbox', labneh(46), '1')
  await sendAndLoseAnswer(page)
  await toSupplier.see(returnsLabels.mayBeReturned.ar)
  await toSupplier.type('textbox', labneh(46), '5')
  await toSupplier.click('button', CREATE_RETURN)
  await toSupplier.see(returnsLabels.returnedEarlier.ar)
  await toSupplier.click('button', common.cancel.ar)
  await openPurchase()
  await toSupplier.type('textbox', labneh(45), '5')
  await toSupplier.click('button', CREATE_RETURN)

  // a customer's return has no key, so its form can't be sent again, and leads to the history
  await tabs.click('button', returnsLabels.tabSales.ar)
  await page.within('row', 'INV-000001').click('button', CREATE_RETURN)
  const toCustomer = page.within('dialog', returnsLabels.salesReturnTitle.ar)
  await toCustomer.type('textbox', `Butter, unsalted (${common.maxQty.ar} 2)`, '1')
  await toCustomer.choose('combobox', returnsLabels.refundMethod.ar, common.card.ar)
  await toCustomer.type('textbox', common.reason.ar, 'عبوة تالفة')
  await sendAndLoseAnswer(page)
  await toCustomer.see(returnsLabels.mayBeRefunded.ar)
  await page.press('Enter', 'Escape')
  await page.within('row', 'عبوة تالفة').see('13.50')

  // the shop had two returns to suppliers and one from a customer before
  expect(await page.evaluate('desktopApi.returns.report()')).toMatchObject({
    purchaseReturnCount: 5,
    saleReturnCount: 2,
  })

  // nor has a sale, so the payment dialog can't be sent again either
  const countSales = () =>
    page.evaluate<number>('desktopApi.sales.listInvoices({ kind: "sale" }).then(list => list.total)')
  const before = await countSales()
  await page.click('button', getShellRoute('register').label.ar)
  await page.see(register.waitingForInput.ar)
  await page.press(...'6281000000010', 'Enter', 'F4')
  const paying = page.within('dialog', payment.completePayment.ar)
  await paying.see('6.50')
  await sendAndLoseAnswer(page, 'sales:complete')
  await paying.see(payment.mayBeSold.ar)
  await page.press('Enter', 'Escape')
  await page.gone(payment.completePayment.ar)
  expect(await countSales()).toBe(before + 1)
})

/** Presses Enter in the form. The server gets the request, and the connection breaks before its answer. */
async function sendAndLoseAnswer(page: Page, request = '"original'): Promise<void> {
  await page.evaluate(`{
    const connected = fetch
    globalThis.fetch = async (address, request) => {
      const answer = await connected(address, request)
      if (!request.body.includes('${request}')) return answer
      globalThis.fetch = connected
      throw new TypeError('Failed to fetch')
    }
  }`)
  await page.press('Enter')
}
