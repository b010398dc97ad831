import { sql } from 'drizzle-orm'
import { countRows, type Reader } from '#main/runtime/index.ts'
import { zatcaDevices } from '../tables.ts'
import type { ZatcaManager } from './manager.ts'

/** The linked device's keys stayed on another computer, or those on this one are of a device that the database lacks. */
export function isApartFromKeys(db: Reader, manager: ZatcaManager): boolean {
  const [certified] = db.all<{ id: string }>(sql`SELECT "id" FROM "CertifiedDevice"`)
  if (certified) return manager.lacksKeyFileOf(certified.id)
  return countRows(db, zatcaDevices) === 0 && manager.holdsCertifiedDevice()
}
