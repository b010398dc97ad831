/*
 * Takes one signing device from its creation through trade, an outage, a renewal, damaged keys and
 * a second business to its removal, and compares what the shop prints and stores with what the
 * test gateway received. The application is started three times on the same folder, so keys and
 * waiting invoices have to survive a restart. The counter runs on through all steps and both
 * businesses, which fixes the positions: chainAt(gateway)[7] is the document with counter 8. One
 * more sale anywhere shifts them, along with the counts given to untilAccepted.
 */
import { hash } from 'node:crypto'
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { SaleInvoiceListResult } from '#contract/sales.ts'
import type { ZatcaAlerts } from '#contract/zatca.ts'
import type { ZatcaInvoiceRow } from '#contract/zatca-status.ts'
import { startTestCups, type TestCups } from '#host/printing/test-cups.ts'
import { readQrFields } from '#main/testing/gateway/qr-fields.ts'
import { startTestGateway, type TestGateway } from '#main/testing/gateway/test-gateway.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { TEST_DEVICE_FORM } from '#main/testing/test-device-form.ts'
import { obstacles, portal, tabLabels } from '#renderer/einvoicing/portal-labels.ts'
import { onboarding, setup } from '#renderer/einvoicing/setup/setup-labels.ts'
import { register } from '#renderer/sales/register/register-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { qrCodeOn } from '../paper/scan-qr.ts'
import { type RunningApplication, startApplication } from '../window/application.ts'
import { sellForCash } from '../window/at-the-register.ts'
import { environmentFor } from '../window/onboarded-device.ts'
import type { Page } from '../window/page.ts'
import { fillDeviceForm, openPortal, openPortalTab } from '../window/portal.ts'
import { sell, tradeForADay } from '../window/shop-sales.ts'
import { chooseTrack, employ, signIn, stockedShop, stockShelves } from '../window/small-shop.ts'

const MILK = '6281000000010'
/** The fields of the setup form that the company's profile doesn't fill. */
const NOT_IN_PROFILE = ['branchName', 'buildingNumber', 'street', 'district', 'city', 'location'] as const
const LABNEH = { goods: { LABNEH: 1 }, payments: [{ method: 'card', amount: 9 }] } as const

test("one device's life: every document reaches the tax authority, in one chain", async () => {
  await using gateway = await startTestGateway()
  await using cups = await startTestCups({ Till: 'Till' })
  const folder = temporaryFolder()
  const start = () =>
    startApplication({ folder, environment: { ...cups.environment, ...environmentFor(gateway) } })
  // `await using` stops the application at the closing brace, so this run has ended before the
  // next one opens the same folder.
  {
    await using application = await startApplication({ folder, environment: { KOLVEN_ZATCA_URL: '' } })
    await createDeviceWithoutGateway(await stockedShop(application))
  }
  let offlineQr: string
  {
    await using application = await start()
    const { page } = application
    await signIn(page)
    await onboard(page, gateway)
    await tradeWhileOnline(page, gateway, cups)

    // The outage lasts until gateway.behave() in deliverWhatWaits. Documents are still signed and
    // numbered meanwhile, and the renewal succeeds in spite of it.
    gateway.misbehave({ kind: 'hang-up' }, { on: '/invoices/', times: Infinity })
    offlineQr = await sellAtRegister(page, cups)
    await returnFirstSale(page)
    await renew(page, gateway)
    await sell(page, LABNEH)
    // The sale at the register, the return and the last sale are waiting, with counters 8, 9 and
    // 10. The renewal falls between 9 and 10, which expectUnbrokenChain reads from the
    // certificates.
    await expect.poll(() => alertsOf(page)).toMatchObject({ pending: 3 })
  }
  const restoreKeys = damageKeys(folder)
  await using application = await start()
  await signIn(application.page)
  await seeDamagedKeys(application.page, restoreKeys)
  await deliverWhatWaits(application.page, gateway)
  // The receipt printed during the outage already carried the final code, so the late delivery
  // must send the document as it was signed then.
  expect(offlineQr).toBe(chainAt(gateway)[7]?.qr)

  // The café keeps its own sales but shares the device with the store, so its first sale takes
  // counter 11 and not 1.
  const cafe = await chooseTrack(application, 'cafe')
  await employ(cafe)
  await signIn(cafe)
  await stockShelves(cafe)
  await choosePrinter(cafe)
  // the first sale of its database, in a process that has signed nothing yet
  const cafeQr = await printedQr(cups, async () => print(cafe, await sell(cafe, LABNEH)))
  await untilAccepted(cafe, 1)
  expect(cafeQr).toBe(chainAt(gateway)[10]?.qr)
  const store = await chooseTrack({ ...application, page: cafe }, 'retail')
  await signIn(store)
  await sell(store, LABNEH)
  // The store has its 10 earlier e-invoices and this one. The café's isn't counted here, although
  // the chain now holds 12.
  await untilAccepted(store, 11)

  expectUnbrokenChain(gateway)
  await archive({ ...application, page: store }, gateway)
  await unlink(store, folder)
})

async function createDeviceWithoutGateway(page: Page): Promise<void> {
  const { organizationName, vatNumber, postalCode } = TEST_DEVICE_FORM
  const company = { name: 'Shop', legalName: organizationName, vatNumber, postalCode }
  await page.evaluate(`desktopApi.printing.updateCompany(${JSON.stringify(company)})`)
  await page.resize(960, 640)
  await openPortal(page)
  await page.see(obstacles.not_set.title)
  await page.see(organizationName) // the profile is loaded
  await page.click('button', setup.create)
  await page.see('رقم المبنى في العنوان الوطني 4 أرقام — اسم الفرع مطلوب')
  // the company's profile has filled the other fields
  await fillDeviceForm(page, ['crNumber', ...NOT_IN_PROFILE])
  await page.press('Enter')
  await page.see('PRODUCTION Environment • 1-KOLVENPOS|')
  await page.click('tab', tabLabels.onboarding)
  await page.see(`${onboarding.blocked}: ${obstacles.not_set.title}`)
  // A device can be created without a gateway but not certified, so the button for the next step
  // must not be offered.
  await page.gone(onboarding.requestCompliance)
}

async function onboard(page: Page, gateway: TestGateway): Promise<void> {
  async function tryOtp(otp: string): Promise<void> {
    await page.type('textbox', onboarding.otp, otp)
    await page.click('button', onboarding.requestCompliance)
  }
  await openPortalTab(page, 'onboarding')
  await tryOtp('  ')
  await page.see(onboarding.otpMissing)
  // A blank OTP must be refused before anything is sent to the gateway.
  expect(gateway.requests).toEqual([])
  // The device belongs to the production environment, so an OTP issued for the simulation must be
  // refused.
  await tryOtp(gateway.newOtp('simulation'))
  await page.see('رفضت الهيئة رمز OTP')
  await tryOtp(gateway.newOtp('production'))

  // The gateway gives this answer to the first attempt only, and pressing the same button again
  // must complete the setup without a new OTP.
  gateway.misbehave({ kind: 'answer', status: 503, body: {} }, { on: '/compliance/invoices' })
  await page.click('button', onboarding.requestProduction)
  await page.see('Compliance checks failed')
  await page.click('button', onboarding.requestProduction)
  await page.see(onboarding.completeText)
  await page.see(onboarding.production)
}

async function tradeWhileOnline(page: Page, gateway: TestGateway, cups: TestCups): Promise<void> {
  await choosePrinter(page)
  const firstQr = await sellAtRegister(page, cups)
  await tradeForADay(page)
  // One sale at the register and the six documents of tradeForADay make 7. They must be accepted
  // before the standard invoice is printed, because its code comes from the authority.
  const records = await untilAccepted(page, 7)
  expect(firstQr).toBe(chainAt(gateway)[0]?.qr)

  // a standard invoice is printed with the code that the authority has stamped it with
  const saleId = records.find(({ icv }) => icv === 5)?.saleId ?? ''
  const fields = readQrFields(await printedQr(cups, () => print(page, saleId)))
  // Position 4 is counter 5, the standard invoice. Field 6 must hold that invoice's hash, and
  // field 8 the public key of the authority.
  expect(fields.get(6)?.toString()).toBe(chainAt(gateway)[4]?.invoiceHash)
  expect(fields.get(8)).toEqual(gateway.authority.publicKey.export({ format: 'der', type: 'spki' }))
}

/** Answers the QR code of the receipt, which prints at once. */
const sellAtRegister = (page: Page, cups: TestCups): Promise<string> =>
  printedQr(cups, async () => {
    await page.click('button', getShellRoute('register').label.ar)
    await sellForCash(page, [MILK], '6.50')
    await page.see(register.saleCompleted.ar)
  })

async function printedQr(cups: TestCups, cause: () => Promise<unknown>): Promise<string> {
  // The number of jobs so far is also the index of the new one: after 3 jobs it is jobs()[3].
  // `cause` therefore has to print exactly one job, and nothing else may print meanwhile.
  const before = cups.jobs().length
  await cause()
  await expect.poll(() => cups.jobs().length).toBe(before + 1)
  return qrCodeOn(cups.jobs()[before]?.pdf ?? Buffer.alloc(0))
}

async function returnFirstSale(page: Page): Promise<void> {
  const { items } = await page.evaluate<SaleInvoiceListResult>(
    `desktopApi.sales.listInvoices({ search: 'INV-000001' })`,
  )
  await page.evaluate(`desktopApi.sales.get('${items[0]?.id}').then(({ id, lines }) =>
    desktopApi.sales.createReturn({
      originalSaleId: id, lines: [{ productId: lines[0].productId, quantity: 1 }], reason: 'تالف', refundMethod: 'cash',
    }))`)
}

async function renew(page: Page, gateway: TestGateway): Promise<void> {
  await openPortalTab(page, 'onboarding')
  await page.type('textbox', 'OTP', gateway.newOtp('production'))
  await page.press('Enter')
  await page.see('تم تجديد الشهادة — صالحة حتى')
}

/** Answers the function that puts the file right again. */
function damageKeys(folder: string): () => void {
  const file = join(folder, 'zatca', keyFilesIn(folder)[0] ?? '')
  const content = readFileSync(file)
  // Only the first half goes back to the disk. subarray is a view, so `content` stays whole in
  // memory and the returned function can restore the exact bytes.
  writeFileSync(file, content.subarray(0, content.length / 2))
  return () => writeFileSync(file, content)
}

/** The device would be linked anew. Nothing has touched the damaged file until then. */
async function seeDamagedKeys(page: Page, restoreKeys: () => void): Promise<void> {
  await openPortalTab(page, 'onboarding')
  await page.see(obstacles.lost.title)
  await page.gone(onboarding.completeText)
  restoreKeys()
  await page.click('button', portal.refresh)
  await page.see(onboarding.completeText)
}

async function deliverWhatWaits(page: Page, gateway: TestGateway): Promise<void> {
  const threeOnTheCard = `${portal.pending}\n3\n${portal.counter}`
  await page.click('tab', tabLabels.invoices)
  await page.click('button', `${portal.pending} (3)`)
  await page.click('button', 'INV-000008')
  // The gateway still hangs up, so this attempt must fail and leave all three waiting. After
  // behave() the same button delivers this one invoice, and the other two are left for retryNow().
  await page.click('button', 'إعادة الإرسال الآن')
  await page.see('تعذّر الوصول للهيئة')
  await page.see(threeOnTheCard)
  gateway.behave()
  await page.click('button', 'إعادة الإرسال الآن')
  await page.gone(threeOnTheCard)
  await page.see('تم الإرسال وقبلتها الهيئة.')

  // the banner offers a round only after an hour of waiting
  await page.evaluate('desktopApi.zatca.retryNow()')
  await untilAccepted(page, 10)
}

function expectUnbrokenChain(gateway: TestGateway): void {
  const chain = chainAt(gateway)
  expect(
    chain.map(
      ({ counter, standard, typeCode }) => `${counter} ${standard ? 'standard' : 'simplified'} ${typeCode}`,
    ),
  ).toEqual([
    ...['1 simplified 388', '2 simplified 388', '3 simplified 388', '4 simplified 388'],
    ...['5 standard 388', '6 standard 381', '7 standard 383'],
    ...['8 simplified 388', '9 simplified 381', '10 simplified 388'], // signed during the outage
    ...['11 simplified 388', '12 simplified 388'], // in the café, and back in the store
  ])
  // The first document has no predecessor and carries the Base64 of the hexadecimal SHA-256 of
  // '0'. Each later one carries the hash of the document before it, so the expected list is that
  // start value followed by all hashes but the last.
  expect(chain.map(({ previousHash }) => previousHash)).toEqual([
    btoa(hash('sha256', '0', 'hex')),
    ...chain.slice(0, -1).map(({ invoiceHash }) => invoiceHash),
  ])
  expect(new Set(chain.map(({ id }) => id)).size).toBe(chain.length)

  const certificates = chain.map(({ xml }) => /<ds:X509Certificate>(.*?)</s.exec(xml)?.[1])
  // Counters 1 to 9 share the first certificate, and 10 to 12 the renewed one. Documents 8 and 9
  // were delivered after the renewal but keep the certificate they were signed with.
  expect(certificates).toEqual([...Array(9).fill(certificates[0]), ...Array(3).fill(certificates[9])])
  expect(certificates[9]).not.toBe(certificates[0])
}

async function archive({ page, nextDialog }: RunningApplication, gateway: TestGateway): Promise<void> {
  const parent = temporaryFolder()
  await openPortalTab(page, 'invoices')
  await page.click('button', 'تصدير الأرشيف')
  ;(await nextDialog()).accept(parent)
  // The store's 11 invoices are all there as signed XML; the 3 from the authority are the standard
  // documents with counters 5 to 7.
  await page.see('تم تصدير 11 فاتورة (11 XML موقّع، 3 XML معتمد من الهيئة)')

  const xmlFolder = join(parent, readdirSync(parent)[0] ?? '', 'xml')
  const archived = readdirSync(xmlFolder).map(name => readFileSync(join(xmlFolder, name), 'utf8'))
  // Documents are matched by their full text, so an XML that differs by one character from what
  // the gateway received counts as missing.
  const missing = chainAt(gateway).filter(({ xml }) => !archived.includes(xml))
  expect(missing.map(({ counter }) => counter)).toEqual([11]) // the café has an archive of its own
}

async function unlink(page: Page, folder: string): Promise<void> {
  const question = page.within('dialog', portal.unlinkQuestion.ar)
  await page.click('button', portal.unlink)
  await question.click('button', common.cancel.ar)
  await page.click('button', portal.unlink)
  // Cancelling must have kept the key file. It is counted while the question is open for the
  // second time, before the answer that deletes it.
  expect(keyFilesIn(folder)).toHaveLength(1)
  await question.click('button', portal.unlink)
  await page.see(portal.setupTitle)
  expect(keyFilesIn(folder)).toEqual([])
  // Unlinking removes the keys but must leave the records of the store's e-invoices.
  expect(await recordsOf(page)).toHaveLength(11)
}

/** Waits until the open business has this many e-invoices, all of them accepted. */
async function untilAccepted(page: Page, count: number): Promise<ZatcaInvoiceRow[]> {
  const statuses = async () => (await recordsOf(page)).map(({ status }) => status)
  // Number and status are compared together, so a missing, surplus or undelivered invoice keeps
  // the poll waiting until it times out.
  await expect.poll(statuses).toEqual(Array(count).fill('accepted'))
  return await recordsOf(page)
}

/**
 * The name must match the printer given to startTestCups. The test sets it once in the store and
 * once in the café, and the automatic printing is what gives sellAtRegister a job to read.
 */
const choosePrinter = (page: Page) =>
  page.evaluate(
    `desktopApi.printing.updateSettings({ thermalPrinterName: 'Till', autoPrintOnComplete: true })`,
  )
const print = (page: Page, saleId: string) =>
  page.evaluate(`desktopApi.printing.printReceipt({ saleId: '${saleId}', format: 'thermal' })`)
const recordsOf = (page: Page) => page.evaluate<ZatcaInvoiceRow[]>('desktopApi.zatca.invoices()')
const alertsOf = (page: Page) => page.evaluate<ZatcaAlerts>('desktopApi.zatca.alerts()')
const keyFilesIn = (folder: string) =>
  readdirSync(join(folder, 'zatca')).filter(name => name.endsWith('.enc'))
/** Invoices are sent side by side, so they may arrive out of order. */
const chainAt = (gateway: TestGateway) =>
  gateway.invoices('production').toSorted((one, other) => one.counter - other.counter)
