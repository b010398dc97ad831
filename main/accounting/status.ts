/*
 * Joins five of the accounting settings with the number of rows in the table of failed postings,
 * which is counted at each call rather than kept with the settings.
 */
import type { AccountingStatus } from '#contract/accounting-results.ts'
import { countRows, type Reader } from '#main/runtime/index.ts'
import { readAccountingSettings } from './journal/books.ts'
import { postingFailures } from './tables.ts'

export const readStatus = (db: Reader): AccountingStatus => {
  const { enabled, cutoverAt, lockedThrough, closedYear, defaultCostCenterId } = readAccountingSettings(db)
  const pendingFailures = countRows(db, postingFailures)
  return { enabled, cutoverAt, lockedThrough, closedYear, pendingFailures, defaultCostCenterId }
}
