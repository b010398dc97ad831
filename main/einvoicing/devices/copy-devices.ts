import { type SQL, sql } from 'drizzle-orm'
import type { SQLiteColumn } from 'drizzle-orm/sqlite-core'
import { copyRows, type Reader, type Tx } from '#main/runtime/index.ts'
import { zatcaCertificates, zatcaConfigurations, zatcaDevices } from '../tables.ts'

// The store and the café of one device issue their e-invoices as one seller, from the same units.

export const copySeller = (source: Reader, tx: Tx): boolean => copyRows(source, tx, zatcaConfigurations)

/** What one of them has retired stays retired, even if the other was restored from an older backup. */
const activeInBoth = (isActive: SQLiteColumn): SQL => sql`min(${isActive}, "excluded"."isActive")`

/** With their certificates. */
export function copyDevices(source: Reader, tx: Tx): boolean {
  const { currentIcv, lastPih, isActive } = zatcaDevices
  const hasDevices = copyRows(source, tx, zatcaDevices, {
    merged: {
      // keep the higher counter, with its hash: they belong to the invoice signed last
      currentIcv: sql`max(${currentIcv}, "excluded"."currentIcv")`,
      lastPih: sql`iif("excluded"."currentIcv" >= ${currentIcv}, "excluded"."lastPih", ${lastPih})`,
      isActive: activeInBoth(isActive),
    },
  })
  copyRows(source, tx, zatcaCertificates, { merged: { isActive: activeInBoth(zatcaCertificates.isActive) } })
  return hasDevices
}
