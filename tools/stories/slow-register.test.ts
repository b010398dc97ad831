import { expect, test } from 'vitest'
import { webFailures } from '#contract/messages/web-failures.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { purchases } from '#renderer/procurement/purchase-labels.ts'
import { newPurchase } from '#renderer/procurement/purchases/new-purchase/new-purchase-labels.ts'
import { suppliers } from '#renderer/procurement/supplier-labels.ts'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { register } from '#renderer/sales/register/register-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { scan } from '../window/at-the-register.ts'
import { goTo } from '../window/go-to.ts'
import { ADMINISTRATOR, startHostedShop, stockedPage } from '../window/hosted-shop.ts'
import type { Page } from '../window/page.ts'

const MILK = '6281000000010' // 6.50
const YOGHURT = '6281000000011' // 21.95
const LABNEH = '6281000000012' // 9.00
const HALLOUMI = '6281000000013' // 18.75
const BUTTER = 'BUTTER-2'
const SUPPLIER = 'مزرعة أبو فهد'

test('a hosted register goes on when answers are slow or never come', async () => {
  await using shop = await startHostedShop({ folder: temporaryFolder() })
  await using browser = await shop.openBrowser()
  const page = await stockedPage(browser)
  await page.reload()
  await page.click('button', getShellRoute('register').label.ar)
  await page.see(register.waitingForInput.ar)
  await page.evaluate(`(${troubleLookUps})()`)
  const dialog = page.within('dialog', payment.completePayment.ar)
  const trouble: Trouble = (code, how) => page.evaluate(`void (troubles['${code}'] = '${how}')`)

  // a quantity belongs to the scan before it, even if the next one is in the cart first
  await trouble(MILK, 'slow')
  await page.press(...scan(MILK), 'Tab')
  await page.typeByHand('1', '2', 'Enter')
  await page.press(...scan(LABNEH))
  await expect.poll(() => linesOf(page)).toEqual(['MILK-1L 12', 'LABNEH 1'])
  await trouble(HALLOUMI, 'slow')
  await page.press(...scan(HALLOUMI), 'Tab', '3')
  await expect.poll(() => linesOf(page)).toEqual(['MILK-1L 12', 'LABNEH 1', 'HALLOUMI 3'])
  await page.typeByHand('0')
  await expect.poll(() => linesOf(page)).toEqual(['MILK-1L 12', 'LABNEH 1', 'HALLOUMI 30'])
  await trouble(YOGHURT, 'slow')
  await page.press(...scan(YOGHURT), 'F8', 'F8')
  await page.typeByHand(...LABNEH.slice(0, 6)) // the next customer's, while the cart is still to be cleared
  await page.see(register.waitingForInput.ar)
  await page.typeByHand(...LABNEH.slice(6), 'Enter')
  await expect.poll(() => linesOf(page)).toEqual(['LABNEH 1'])
  await trouble(MILK, 'slow')
  await page.press(...scan(MILK), 'F8', 'F8')
  await page.click('combobox', register.productSearch.ar)
  await page.typeByHand(...'ha')
  await page.see(register.waitingForInput.ar)
  await page.typeByHand(...'ll', 'Enter')
  await expect.poll(() => linesOf(page)).toEqual(['HALLOUMI 1'])
  await page.press('Delete')

  // one that was lost is asked for again, and the payment waits for it
  await trouble(MILK, 'lostOnce')
  await page.press(...scan(MILK), ...scan(LABNEH), '+', 'F4', 'F7')
  await dialog.see('24.50')
  await dialog.see(payment.cardPaymentNote.ar)
  expect(await linesOf(page)).toEqual(['MILK-1L 1', 'LABNEH 2'])
  await page.press('Escape')

  // it also waits for goods that are searched by name, which leave the next code alone
  await trouble('yogh', 'slow')
  await page.click('combobox', register.productSearch.ar)
  await page.typeByHand(...'yogh', 'Enter', 'F4', 'Enter')
  await dialog.see('46.45')
  expect(await linesOf(page)).toEqual(['MILK-1L 1', 'LABNEH 2', 'YOG-170 1'])
  await page.press('Escape')
  await trouble('yogh', 'slow')
  await page.click('combobox', register.productSearch.ar)
  await page.typeByHand(...'yogh', 'Enter', 'F2', ...YOGHURT.slice(0, 6))
  await expect.poll(() => linesOf(page)).toEqual(['MILK-1L 1', 'LABNEH 2', 'YOG-170 2'])
  await page.typeByHand(...YOGHURT.slice(6), 'Enter')
  await expect.poll(() => linesOf(page)).toEqual(['MILK-1L 1', 'LABNEH 2', 'YOG-170 3'])
  await page.press('Delete')

  // the next name can follow, also behind a slow scan, and no answer cuts it in two
  await trouble(MILK, 'slow')
  await trouble('yogh', 'slow')
  await page.press(...scan(MILK))
  await page.type('combobox', register.productSearch.ar, 'yogh')
  await page.press('Enter')
  await page.typeByHand(...'la')
  await expect.poll(() => linesOf(page)).toEqual(['MILK-1L 2', 'LABNEH 2', 'YOG-170 1'])
  await page.typeByHand(...'bn', 'Enter', 'F4')
  await dialog.see('61.95')
  await page.press('Escape')

  // without any answer the code stays in sight, and what was meant for its line touches no other
  await trouble(YOGHURT, 'lost')
  await trouble('butt', 'lost')
  await page.type('combobox', register.productSearch.ar, 'butt')
  await page.press('Enter', ...scan(HALLOUMI), ...scan(YOGHURT), 'Delete', '+', 'Tab', '7', 'F4')
  await page.within('alert', webFailures.unreachable.ar).see(YOGHURT)
  await page.press('2', 'End', ...scan(MILK)) // nor does the rest of its quantity spoil the next scan
  await expect.poll(() => linesOf(page)).toEqual(['MILK-1L 3', 'LABNEH 3', 'YOG-170 1', 'HALLOUMI 1'])
  await page.within('alert', webFailures.unreachable.ar).see('butt')
  await page.press('F4')
  await dialog.see('87.20')
  await page.press('Escape')

  await buy(page, trouble)
})

type Trouble = (code: string, how: 'slow' | 'lostOnce' | 'lost') => Promise<void>

/** An invoice holds all that was scanned or searched before it was completed, and outlives the session. */
async function buy(page: Page, trouble: Trouble): Promise<void> {
  const supplier = JSON.stringify({ name: SUPPLIER, profile: { vatStatus: 'unregistered' } })
  await page.evaluate(`desktopApi.suppliers.create(${supplier})`)
  await goTo(page, 'purchases')
  const form = page.within('dialog', purchases.completePurchase.ar)
  const open = () => page.click('button', purchases.newPurchase.ar)
  const complete = () => form.click('button', purchases.completePurchase.ar)

  await open()
  await form.choose('combobox', common.supplier.ar, SUPPLIER)
  // goods that are found late don't cut in two what is typed meanwhile
  await trouble('LABNEH', 'slow')
  await form.type('combobox', purchases.searchProducts.ar, 'LABNEH')
  await trouble('LABNEH', 'slow') // the list has used up the first
  await page.press('Enter')
  await form.click('textbox', 'رقم فاتورة المورد الأصلية')
  await page.typeByHand(...'2026-1228-0007-000031-B', 'Tab')
  await form.see('2026-1228-0007-000031-B')
  await form.see('LABNEH')
  // what is typed before scanned goods are found changes no other line
  await page.press(...scan(MILK))
  await expect.poll(() => boughtOn(page)).toEqual(['LABNEH 1', 'MILK-1L 1'])
  await trouble(HALLOUMI, 'slow')
  await page.press(...scan(HALLOUMI))
  await page.typeByHand(...'120', 'Enter') // nor is it a code
  await expect.poll(() => boughtOn(page)).toEqual(['LABNEH 1', 'MILK-1L 1', 'HALLOUMI 1'])
  await page.typeByHand('4')
  await expect.poll(() => boughtOn(page)).toEqual(['LABNEH 1', 'MILK-1L 1', 'HALLOUMI 4'])
  // of two searches, the first counts too
  await trouble('YOG-170', 'slow')
  await form.type('combobox', purchases.searchProducts.ar, 'YOG-170')
  await trouble('YOG-170', 'slow')
  await page.press('Enter')
  await form.type('combobox', purchases.searchProducts.ar, BUTTER)
  await page.press('Enter')
  await trouble(MILK, 'slow')
  await page.press(...scan(MILK))
  await complete()
  await page.within('row', 'PUR-000001').see('66.25') // 4.50 + 2 × 3.25 + 4 × 9.38 + 10.98 + 6.75

  await open()
  await form.choose('combobox', common.supplier.ar, SUPPLIER)
  await trouble(BUTTER, 'lost')
  await page.press(...scan(LABNEH), ...scan(YOGHURT)) // still lost
  await form.type('combobox', purchases.searchProducts.ar, BUTTER)
  await page.press('Enter', 'Enter')
  await complete()
  await form.see(`${newPurchase.notAdded.ar} ${YOGHURT}, ${BUTTER}`)
  await page.evaluate('desktopApi.auth.logout()')
  await page.press(...scan(HALLOUMI))
  await page.type('textbox', 'اسم المستخدم', ADMINISTRATOR.username)
  await page.type('textbox', 'كلمة المرور', ADMINISTRATOR.password)
  await page.press('Enter')
  await goTo(page, 'purchases')
  await open()
  await form.see(`${newPurchase.notAdded.ar} ${YOGHURT}, ${BUTTER}, ${HALLOUMI}`)
  await form.within('alert', HALLOUMI).click('button', common.close.ar) // read, so the purchase goes without
  await complete()
  await page.within('row', 'PUR-000002').see('4.50')

  // one that was given up doesn't outlive the page
  await open()
  await form.choose('combobox', common.supplier.ar, SUPPLIER)
  await page.press('Escape')
  await goTo(page, 'suppliers')
  await page.find('button', suppliers.newSupplier.ar)
  await goTo(page, 'purchases')
  await open()
  await form.see(purchases.selectSupplier.ar)
}

const boughtOn = (page: Page) =>
  page.evaluate<string[]>(
    `[...document.querySelectorAll('.purchase-line')].map(line =>
      line.querySelector('.font-mono').textContent + ' ' + line.querySelector('input').value)`,
  )

const linesOf = (page: Page) =>
  page.evaluate<string[]>(
    `[...document.querySelectorAll('.cart-row')].map(row =>
      row.querySelector('.cart-sku').textContent + ' ' + row.querySelector('input').value)`,
  )

/** Serialized and run in the page, so it must not use outer variables. */
function troubleLookUps(): void {
  const troubles: Record<string, 'slow' | 'lostOnce' | 'lost'> = {}
  Object.assign(globalThis, { troubles })
  const connected = fetch
  globalThis.fetch = async (address, request) => {
    const body = String(request?.body)
    const code = Object.keys(troubles).find(code => body.includes(code)) ?? ''
    const trouble = troubles[code]
    if (trouble !== 'lost') delete troubles[code]
    if (trouble === 'slow') await new Promise(resolve => setTimeout(resolve, 1500))
    if (trouble !== 'lost' && trouble !== 'lostOnce') return connected(address, request)
    return await new Promise((_, reject) => {
      request?.signal?.addEventListener('abort', () => reject(new TypeError('Failed to fetch')))
    })
  }
}
