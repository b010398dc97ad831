import type { InvoiceKind } from '#contract/sales.ts'
import { BOTH_INVOICE_TYPES } from '../devices/configuration.ts'

const KINDS_BY_FLAG: readonly InvoiceKind[] = ['standard', 'simplified']

/** The kinds of invoice that a configuration's flags, such as "0100", allow. */
export const enabledKinds = (invoiceTypes: string): InvoiceKind[] =>
  KINDS_BY_FLAG.filter((_, position) => (invoiceTypes || BOTH_INVOICE_TYPES)[position] === '1')
