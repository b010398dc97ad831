import type { SaleKind } from '#contract/sale-record.ts'
import type { Tx } from '#main/runtime/index.ts'
import { documentNumbers } from '#main/settings/index.ts'
import { invoiceSequences } from '#main/settings/tables.ts'

/** The prefix of sales is a setting; these two are fixed. */
const FIXED_PREFIX = { sale: undefined, return: 'INV-RET', debit: 'INV-DN' } as const

const nextNumber = documentNumbers(invoiceSequences)

/** Takes the next number of the one counter that sales, credit notes and debit notes share. */
export const nextInvoiceNumber = (tx: Tx, kind: SaleKind): string => nextNumber(tx, FIXED_PREFIX[kind])
