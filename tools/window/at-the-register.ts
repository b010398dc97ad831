import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { register } from '#renderer/sales/register/register-labels.ts'
import { common } from '#renderer/ui/common-labels.ts'
import type { Page } from './page.ts'

/** The keys that a scanner strikes. */
export const scan = (code: string): string[] => [...code, 'Enter']

/** Chooses the cart's customer at the Arabic register. */
export async function chooseCustomer(page: Page, name: string): Promise<void> {
  await page.type('combobox', common.customer.ar, name)
  await page.within('listbox', name).see(name)
  await page.press('Enter')
}

/** Scans the goods and takes their exact price in cash; `total` is what the payment window must ask for. */
export async function sellForCash(page: Page, barcodes: readonly string[], total: string): Promise<void> {
  await page.see(register.waitingForInput.ar)
  await page.press(...barcodes.flatMap(scan), 'F4')
  await page.within('dialog', payment.completePayment.ar).see(total)
  await page.press('Enter')
  await page.gone(payment.completePayment.ar)
}
