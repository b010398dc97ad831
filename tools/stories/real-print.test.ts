import { expect, test } from 'vitest'
import { labelOf } from '#contract/messages/message.ts'
import { printingMessages } from '#contract/messages/printing-messages.ts'
import { startTestCups } from '#host/printing/test-cups.ts'
import { fontsOf, pagesOf } from '#host/printing/test-pdf.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { register } from '#renderer/sales/register/register-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { startApplication } from '../window/application.ts'
import { employ, signIn, stockShelves } from '../window/small-shop.ts'

const MILK = '6281000000010'
const OTHER_GOODS = ['6281000000011', '6281000000012', '6281000000014']

test('each sale comes out of the named printer by itself, and stands when that printer is gone', async () => {
  await using cups = await startTestCups({ Office: 'Office laser', Till: 'طابعة الكاشير' })
  await using application = await startApplication({
    folder: temporaryFolder(),
    track: 'retail',
    environment: cups.environment,
  })
  const { page } = application
  await employ(page)
  await signIn(page)
  await stockShelves(page)
  const settings = { thermalPrinterName: 'Till', copies: 2, autoPrintOnComplete: true }
  await page.evaluate(`desktopApi.printing.updateSettings(${JSON.stringify(settings)})`)
  await page.click('button', getShellRoute('register').label.ar)

  async function sell(barcodes: readonly string[], total: string): Promise<void> {
    await page.see(register.waitingForInput.ar)
    for (const barcode of barcodes) await page.press(...barcode, 'Enter')
    await page.press('F4')
    await page.within('dialog', payment.completePayment.ar).see(total)
    await page.press('Enter')
    await page.gone(payment.completePayment.ar)
  }

  await sell([MILK], '6.50')
  await expect.poll(() => cups.jobs().length).toBe(1)
  await sell([MILK, ...OTHER_GOODS], '50.95')
  await expect.poll(() => cups.jobs().length).toBe(2)

  const lengths = cups.jobs().map(({ queue, copies, options, pdf }, index) => {
    const pages = pagesOf(pdf)
    expect({ queue, copies }).toEqual({ queue: 'Till', copies: 2 })
    expect(pages).toMatchObject([{ widthMm: 80, text: expect.stringContaining(`INV-00000${index + 1}`) }])
    expect(pages[0]?.tailMm).toBeLessThan(10)
    expect(options).toContain(`media=Custom.80x${pages[0]?.heightMm}mm`)
    expect(fontsOf(pdf)).toContain('IBMPlexSansArabic-Regular')
    return pages[0]?.heightMm ?? 0
  })
  expect(lengths[1]).toBeGreaterThan((lengths[0] ?? 0) + 20)

  await cups.administer('lpadmin', '-x', 'Till')
  await sell([MILK], '6.50')
  await page.see(labelOf(printingMessages.printerMissing, 'Till').ar)
  expect(await page.evaluate('desktopApi.sales.listInvoices({})')).toMatchObject({
    items: [{ invoiceNumber: 'INV-000003' }, {}, {}],
  })
  expect(cups.jobs()).toHaveLength(2)
})
