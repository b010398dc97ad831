import type { ZatcaProcessingOutcome } from '#contract/zatca-status.ts'
import type { ZatcaInvoiceStatus } from '../tables.ts'

export const notHandled = (reason: string): ZatcaProcessingOutcome => ({ handled: false, reason })

export const handled = (
  { id, icv }: { readonly id: string; readonly icv: number },
  status: ZatcaInvoiceStatus,
): ZatcaProcessingOutcome => ({ handled: true, status, invoiceId: id, icv, accepted: status === 'accepted' })

export interface Attempt {
  readonly outcome: ZatcaProcessingOutcome
  /** The connection or the account failed, so the next invoice would fare no better. */
  readonly isGatewayOut?: boolean
}
