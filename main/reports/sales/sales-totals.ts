import { sql } from 'drizzle-orm'
import { documentSign } from '#main/cashdesk/index.ts'
import { sales } from '#main/sales/tables.ts'
import { type Period, saleRangeWhere } from '../period.ts'

/** What all documents of a period come to. */
export const salesTotals = (period: Period) => sql<{ readonly netCents: number }>`
  SELECT ifnull(sum(${documentSign} * (${sales.totalCents} - ${sales.taxCents})), 0) AS "netCents"
  FROM ${sales} WHERE ${saleRangeWhere(period)}`
