import { sql } from 'drizzle-orm'
import type { SaleKind } from '#contract/sale-record.ts'
import { changedRow, prepared, type Tx } from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { invoiceSequences } from '../tables.ts'

/** The prefix of sales is a setting; these two are fixed. */
const PREFIX_OF_NOTE = { return: 'INV-RET', debit: 'INV-DN' } as const

const advanceCounter = prepared((tx: Tx) => {
  const { id, prefix, nextNumber } = invoiceSequences
  return tx
    .insert(invoiceSequences)
    .values({ id: ONLY_ROW, nextNumber: 2 })
    .onConflictDoUpdate({ target: id, set: { nextNumber: sql`${nextNumber} + 1` } })
    .returning({ prefix, nextNumber })
})

/** Takes the next number of the one counter that sales, credit notes and debit notes share. */
export function nextInvoiceNumber(tx: Tx, kind: SaleKind): string {
  const counter = changedRow(advanceCounter.get(tx))
  const prefix = kind === 'sale' ? counter.prefix : PREFIX_OF_NOTE[kind]
  return `${prefix}-${String(counter.nextNumber - 1).padStart(6, '0')}`
}
