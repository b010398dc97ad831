import { test } from 'vitest'
import { formMessages, withDetail } from '#contract/form-messages.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { returnsLabels } from '#renderer/returns/returns-labels.ts'
import { shellUi } from '#renderer/shell/labels.ts'
import { getShellRoute, type RouteId } from '#renderer/shell/routes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { startApplication } from '../window/application.ts'
import type { Page } from '../window/page.ts'
import { sell } from '../window/shop-sales.ts'
import { stockedShop } from '../window/small-shop.ts'

const CUSTOMER = 'مطعم الريف'

test('in the smallest window a shop takes goods back', async () => {
  const folder = temporaryFolder()
  await using application = await startApplication({ folder, track: 'retail' })
  const page = await stockedShop(application)
  await page.resize(960, 640)

  await takeBackFromCustomer(page)
})

/** Of 4 labneh at 9.00 and 2 butter at 13.50, bought on account, 2 labneh come back. */
async function takeBackFromCustomer(page: Page): Promise<void> {
  const { id: customerId } = await page.evaluate<{ id: string }>(
    `desktopApi.customers.create({ name: '${CUSTOMER}', creditLimit: 500 })`,
  )
  await sell(page, {
    customerId,
    goods: { LABNEH: 4, 'BUTTER-2': 2 },
    payments: [{ method: 'credit', amount: 63 }],
  })
  await sell(page, { goods: { 'MILK-1L': 1 }, payments: [{ method: 'card', amount: 6.5 }] })

  await open(page, 'returns')
  const tabs = page.within('group', returnsLabels.title.ar)
  await tabs.click('button', returnsLabels.tabSales.ar)
  await page.within('row', 'INV-000002').see(common.walkIn.ar)
  await page.type('searchbox', returnsLabels.searchInvoiceCustomer.ar, 'الريف')
  await page.press('Enter')
  await page.gone('INV-000002')
  await page.click('button', returnsLabels.createReturn.ar)

  const form = page.within('dialog', `${returnsLabels.salesReturnTitle.ar} INV-000001`)
  await form.click('button', returnsLabels.createReturn.ar)
  await form.see(returnsLabels.selectLineToReturn.ar)
  await form.type('textbox', quantityOf('لبنة', 4), '5')
  await page.press('Enter')
  await form.see(returnsLabels.returnReasonRequired.ar)
  await form.type('textbox', common.reason.ar, 'طلب زائد')
  await page.press('Enter')
  await form.see(withDetail(formMessages.returnAboveSold.ar, 'لبنة'))
  // 2 of 4, so that a second return would be accepted: the second Enter must make none
  await form.type('textbox', quantityOf('لبنة', 4), '٢')
  await page.press('Enter', 'Enter')
  await page.see(`${returnsLabels.saleReturnTotal.ar}\n18.00`)
  await tabs.click('button', returnsLabels.tabHistory.ar)
  await page.within('row', 'INV-RET-000003').see(`INV-000001\n${CUSTOMER}\nسامي الحربي\nطلب زائد\n18.00`)

  // the refund went to the account unasked
  await open(page, 'customers')
  await page.within('row', CUSTOMER).see('45.00')
}

const open = (page: Page, route: RouteId) =>
  page.within('navigation', shellUi.modules.ar).click('button', getShellRoute(route).label.ar)

const quantityOf = (product: string, maximum: number) => `${product} (${common.maxQty.ar} ${maximum})`
