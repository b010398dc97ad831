import { sql } from 'drizzle-orm'
import { effectiveTaxRateBps } from '#common/vat.ts'
import type { Reader } from '#main/runtime/index.ts'

/** The one VAT rate of the shop. */
export function uniformVatBps(db: Reader): number {
  const settings = db.get<{ rate: number } | undefined>(
    sql`SELECT "defaultTaxRateBps" AS "rate" FROM "SystemSettings" WHERE "id" = 'default'`,
  )
  return effectiveTaxRateBps('S', settings?.rate ?? 0)
}
