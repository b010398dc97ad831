import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { recordKeys } from '#main/runtime/index.ts'

/** The one counter of all sale documents: one row, "default". */
export const invoiceSequences = sqliteTable('InvoiceSequence', {
  ...recordKeys(),
  prefix: text().notNull().default('INV'),
  nextNumber: integer().notNull().default(1),
})
