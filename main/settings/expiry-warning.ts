import { sql } from 'drizzle-orm'
import type { Reader } from '#main/runtime/index.ts'
import { SYSTEM_DEFAULTS } from './tables.ts'

/** How many days before its expiry a batch is worth a warning. */
export const expiryWarningDays = (db: Reader): number =>
  db.get<{ days: number } | undefined>(
    sql`SELECT "expiryWarningDays" AS "days" FROM "SystemSettings" WHERE "id" = 'default'`,
  )?.days ?? SYSTEM_DEFAULTS.expiryWarningDays
