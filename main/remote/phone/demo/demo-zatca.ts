/*
 * Describes a demo till's e-invoicing state. The counters are fixed; the error list holds the
 * sales that carry an error text, in the order of the sales.
 */
import type { PosSyncZatcaState } from '../shop-views.ts'
import type { DemoSale } from './demo-sales.ts'

export const demoZatca = (sales: readonly DemoSale[]): PosSyncZatcaState => ({
  environment: 'sandbox',
  isEnabled: true,
  deviceName: 'Till 1 (demo)',
  egsSerial: '1-DEMO|2-TILL|3-0001',
  complianceOk: true,
  productionOk: false,
  accepted: 118,
  pending: 3,
  rejected: 2,
  failed: 0,
  recentErrors: sales.flatMap(({ invoiceNumber, zatcaError, completedAt }) =>
    zatcaError ? [{ invoiceNumber, error: zatcaError, at: completedAt }] : [],
  ),
})
