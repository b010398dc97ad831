/*
 * Makes clients that talk to a test gateway, either fresh or fully onboarded, along with the
 * invoices that onboarding needs. The samples are two kinds times three type codes, so six
 * invoices.
 */
import { type Invoice, unwrap, ZATCAClient, type ZATCAEnvironment } from '#main/einvoice/index.ts'
import { STANDARD, TEST_UNIT, testInvoice } from '../test-invoice.ts'
import type { TestGateway } from './test-gateway.ts'

export const newClient = (
  { baseUrl }: TestGateway,
  env: ZATCAEnvironment,
  egsUnit = TEST_UNIT,
): ZATCAClient => new ZATCAClient({ env, egsUnit, solutionName: 'KOLVENPOS', gateway: { baseUrl } })

/** An invoice, a credit note and a debit note, standard and simplified. */
export const complianceSamples = (): Invoice[] =>
  [STANDARD, {}].flatMap(kind =>
    (['388', '381', '383'] as const).map(invoiceTypeCode =>
      testInvoice({
        ...kind,
        invoiceTypeCode,
        ...(invoiceTypeCode !== '388' && {
          billingReference: { invoiceId: 'INV-1' },
          creditDebitReason: 'Returned',
        }),
      }),
    ),
  )

/** A client that has gone through the whole onboarding. */
export async function onboardedClient(gateway: TestGateway, env: ZATCAEnvironment): Promise<ZATCAClient> {
  const client = newClient(gateway, env)
  unwrap(await client.startOnboarding(gateway.newOtp(env)))
  // The samples go between the two steps of onboarding: the gateway checks them as compliance
  // calls and notes on the device which ones passed, before the client asks to finish.
  for (const sample of complianceSamples()) unwrap(await client.checkInvoiceCompliance(sample))
  unwrap(await client.finishOnboarding())
  return client
}
