import { sql } from 'drizzle-orm'
import { LEDGER_CURSOR } from '#main/catalog/index.ts'
import { pendingPostings, postingFailures } from '../tables.ts'

/**
 * What has happened since the last pass: the records know of it, and the books don't yet. Whoever compares the two reads
 * this with them, and reads once more if there is any. What can't be posted would wait for ever, and doesn't count.
 */
export const JUST_HAPPENED = sql<{ total: number }>`
  SELECT iif(EXISTS (SELECT 1 FROM ${postingFailures}), 0, (SELECT count(*) FROM ${pendingPostings})
    + (SELECT count(*) FROM "InventoryMovement" WHERE "seq" > (
        SELECT CAST("value" AS INTEGER) FROM "AppSetting" WHERE "key" = ${LEDGER_CURSOR}))) AS "total"`

export const MAX_READINGS = 5
