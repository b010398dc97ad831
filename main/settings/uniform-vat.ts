import { sql } from 'drizzle-orm'
import { STANDARD_VAT_BPS } from '#common/vat.ts'
import type { Reader } from '#main/runtime/index.ts'

/** The one VAT rate of the shop. */
export function uniformVatBps(db: Reader): number {
  const settings = db.get<{ rate: number } | undefined>(
    sql`SELECT "defaultTaxRateBps" AS "rate" FROM "SystemSettings" WHERE "id" = 'default'`,
  )
  return settings && settings.rate > 0 ? settings.rate : STANDARD_VAT_BPS
}
