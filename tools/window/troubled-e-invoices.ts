import type { EInvoiceState } from '#contract/sales.ts'
import type { ZatcaInvoiceRow } from '#contract/zatca-status.ts'
import { validationResults } from '#main/testing/gateway/answers.ts'
import type { TestGateway } from '#main/testing/gateway/test-gateway.ts'
import { eventually, NotYet } from './eventually.ts'
import type { Page } from './page.ts'
import { type Purchase, sell } from './shop-sales.ts'

export const ONE_MILK: Purchase = { goods: { 'MILK-1L': 1 }, payments: [{ method: 'card', amount: 6.5 }] }
export const WARNING = { code: 'BR-KSA-F-08', message: 'Please recheck the seller identification.' }
export const ERROR = { code: 'BR-KSA-37', message: 'The building number must have four digits.' }

/**
 * Three sales on an onboarded device: the first is accepted with a warning, the second is rejected, and the third
 * waits, because the gateway stays down until it is told to `behave()`.
 */
export async function sellIntoTrouble(page: Page, gateway: TestGateway): Promise<void> {
  const on = '/invoices/'
  const rejection = { reportingStatus: 'NOT_REPORTED', validationResults: validationResults([ERROR], []) }
  gateway.misbehave({ kind: 'warn', warnings: [WARNING] }, { on })
  await sellUntil(page, 'accepted')
  gateway.misbehave({ kind: 'answer', status: 400, body: rejection }, { on })
  await sellUntil(page, 'rejected')
  gateway.misbehave({ kind: 'hang-up' }, { on, times: Infinity })
  await sellUntil(page, 'submitted')
}

/** Sells one item, and waits until its e-invoice has this status. */
export async function sellUntil(page: Page, status: ZatcaInvoiceRow['status']): Promise<void> {
  const saleId = await sell(page, ONE_MILK)
  await eventually(async () => {
    const [state] = await page.evaluate<EInvoiceState[]>(`desktopApi.sales.eInvoiceStates(['${saleId}'])`)
    if (state?.status !== status) throw new NotYet(`The e-invoice is ${state?.status}, not ${status}`)
  })
}
