/*
 * Gives a shop one e-invoice with a warning, one rejected and one undelivered, beside 24 accepted
 * ones and a sale made before the device existed. The helpers then walk one shared page through
 * the monitor, the log, the invoices screen and the banner. Their order matters: the undelivered
 * invoice has to stay so until the last of them lets the gateway recover. The fixed invoice
 * numbers depend on the exact number of sales made before.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { startTestGateway, type TestGateway } from '#main/testing/gateway/test-gateway.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { auth } from '#renderer/access/auth-labels.ts'
import { tabLabels } from '#renderer/einvoicing/portal-labels.ts'
import { invoices } from '#renderer/sales/invoices/invoice-labels.ts'
import { bannerActions } from '#renderer/shell/banner-texts.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { type RunningApplication, startApplication } from '../window/application.ts'
import { environmentFor, onboardDevice } from '../window/onboarded-device.ts'
import type { Page } from '../window/page.ts'
import { openPortalTab } from '../window/portal.ts'
import { sell } from '../window/shop-sales.ts'
import { OWNER, signIn, stockedShop } from '../window/small-shop.ts'
import { ERROR, ONE_MILK, sellIntoTrouble, sellUntil, WARNING } from '../window/troubled-e-invoices.ts'

const [LOCAL, WARNED, REJECTED, WAITING] = ['INV-000001', 'INV-000026', 'INV-000027', 'INV-000028']
const SEARCH = 'بحث برقم الفاتورة'

test('e-invoices in trouble show in the monitor, on the invoices screen and in the banner', async () => {
  await using gateway = await startTestGateway()
  await using application = await startApplication({
    folder: temporaryFolder(),
    track: 'retail',
    environment: environmentFor(gateway),
  })
  const page = await stockedShop(application)
  // Sold before the device is set up, so INV-000001 stays local. The 24 accepted sales take the
  // numbers 2 to 25, which leaves 26, 27 and 28 for the three in trouble.
  await sell(page, ONE_MILK)
  await onboardDevice(page, gateway)
  for (let count = 0; count < 24; count++) await sellUntil(page, 'accepted')
  await sellIntoTrouble(page, gateway)
  await page.reload()
  await page.see('1 فاتورة رفضتها هيئة الزكاة')

  await openPortalTab(page, 'invoices')
  await readTheAnswers(page)
  await searchWhileAnAnswerIsLate(page)
  await exportTheLog({ ...application, page })
  await seeTheBadges(page)
  await sendFromTheBanner(page, gateway)

  // a cashier may not see the e-invoices, which doesn't make the documents "Local only"
  await signIn(page, 'huda')
  await page.click('button', getShellRoute('invoices').label.ar)
  // The list has to be on screen first. Otherwise the label could be found absent merely because
  // nothing had loaded yet.
  await page.see(WAITING)
  await page.gone(invoices.localOnly.ar)
})

async function readTheAnswers(page: Page): Promise<void> {
  const detail = page.within('region', 'تفاصيل الفاتورة')
  await page.click('button', common.next.ar)
  await page.see('2 / 2')
  await page.click('button', 'مرفوضة (1)')
  await page.within('row', REJECTED).see('2 خطأ') // the finding, and the answer's own error text
  await page.click('button', REJECTED)
  await detail.see(`✖ ${ERROR.code}: ${ERROR.message}`)
  await detail.gone('إعادة الإرسال الآن')

  await page.click('button', 'مقبولة بتحذيرات (1)')
  await page.click('button', WARNED)
  await detail.see(`⚠ ${WARNING.code}: ${WARNING.message}`)
  await detail.click('button', common.close.ar)
  // 24 accepted, one with a warning, one rejected and one waiting make 27; the local INV-000001
  // isn't among them. The filter is lifted so that the searches that follow can reach both
  // invoices.
  await page.click('button', 'الكل (27)')
}

async function searchWhileAnAnswerIsLate(page: Page): Promise<void> {
  // The function's source text becomes part of the expression and is called in the page, so it
  // can't use anything from this module.
  await page.evaluate(`(${holdBackSearch})('${REJECTED}')`)
  await page.type('searchbox', SEARCH, REJECTED)
  // The second search may start only once the query of the first is really held. Otherwise there
  // would be no late answer for the screen to ignore.
  await expect.poll(() => page.evaluate('typeof sendHeldSearch')).toBe('function')
  await page.type('searchbox', SEARCH, WAITING)
  await page.gone(REJECTED)
  // the second request is answered after the first, and the frame after that shows what came of both
  await page.evaluate(`sendHeldSearch(), desktopApi.zatca.monitor({ search: '${WAITING}' })
    .then(() => new Promise(resolve => requestAnimationFrame(() => requestAnimationFrame(resolve))))`)
  expect(await page.evaluate(`document.querySelector('tbody button').textContent`)).toBe(WAITING)
}

/** Keeps one query of the monitor in the page until `sendHeldSearch()`. Serialized and run there. */
function holdBackSearch(search: string): void {
  const send: (this: MessagePort, message: unknown) => void = MessagePort.prototype.postMessage
  MessagePort.prototype.postMessage = function (message) {
    // A query is recognized by the search text in its first argument, and other messages pass
    // straight on. The original method needs the port as its `this`, which the arrow function
    // below keeps for later. The replacement stays in place until the page is reloaded in
    // sendFromTheBanner.
    if (message?.args?.[0]?.search !== search) return send.call(this, message)
    Object.assign(window, { sendHeldSearch: () => send.call(this, message) })
  }
}

async function exportTheLog({ page, nextDialog }: RunningApplication): Promise<void> {
  const file = join(temporaryFolder(), 'log.json')
  await page.click('tab', tabLabels.log)
  await page.within('listitem', 'إنشاء الجهاز').see('بواسطة: سامي الحربي')
  await page.click('checkbox', 'الفشل والرفض فقط')
  await page.see(common.noMatches.ar)
  // The filter for failures is still on and shows no entries, yet the file must equal the journal
  // that onboardingLog() answers.
  await page.click('button', 'تصدير السجل')
  ;(await nextDialog()).accept(file)
  const journal = await page.evaluate('desktopApi.zatca.onboardingLog()')
  // expect.poll tries again when its callback throws, which covers a file that is still missing or
  // half written.
  await expect.poll(() => JSON.parse(readFileSync(file, 'utf8'))).toEqual(journal)
}

async function seeTheBadges(page: Page): Promise<void> {
  await page.click('button', getShellRoute('invoices').label.ar)
  await page.within('row', WARNED).see(invoices.zatcaAccepted.ar)
  await page.within('row', REJECTED).see(invoices.zatcaFailed.ar)
  await page.click('button', WAITING)
  await page.within('dialog', invoices.zatcaSubmitted.ar).see('ZATCA 388')
  await page.press('Escape')
  await page.click('button', common.next.ar)
  await page.click('button', LOCAL)
  await page.within('dialog', invoices.localOnly.ar).see(invoices.notSynced.ar)
}

async function sendFromTheBanner(page: Page, gateway: TestGateway): Promise<void> {
  // the banners ask at sign-in; a reload after it would set the page's clock right again
  await page.evaluate('desktopApi.auth.logout()')
  await page.reload()
  // In the page, `new Date()` now runs two hours ahead, while dates built from arguments and
  // Date.now() keep their values. An invoice that has waited for moments therefore looks two hours
  // old to the banner. `void` keeps the class from becoming the result of the expression.
  await page.evaluate(`void (Date = class extends Date {
    constructor(...parts) { parts.length ? super(...parts) : super(Date.now() + 2 * 3_600_000) }
  })`)
  await page.type('textbox', auth.username.ar, OWNER.username)
  await page.type('textbox', auth.password.ar, OWNER.password)
  await page.press('Enter')
  await page.see('1 فاتورة لم تصل لهيئة الزكاة بعد (أقدمها منذ 2 ساعة)')

  gateway.behave()
  await page.click('button', bannerActions['send-invoices'].ar)
  await page.gone('لم تصل لهيئة الزكاة')
  expect(gateway.invoices('production').at(-1)?.id).toBe(WAITING)
}
