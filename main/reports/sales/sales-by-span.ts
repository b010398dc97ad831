import { sql } from 'drizzle-orm'
import { documentSign } from '#main/cashdesk/index.ts'
import { sales } from '#main/sales/tables.ts'
import type { Span } from './local-spans.ts'

export interface SpanSales {
  readonly period: string
  /** Without debit notes, which count as sales everywhere else. */
  readonly orderCount: number
  readonly saleCount: number
  readonly returnCount: number
  readonly grossCents: number
  readonly taxCents: number
  /** What came back: `grossCents` is without it. */
  readonly returnedCents: number
}

/** What was sold in each span that has documents, less what came back. */
export const salesBySpan = (spans: readonly Span[]) => sql<SpanSales>`
  SELECT "span"."value" ->> 'period' AS "period",
    count(*) FILTER (WHERE ${sales.kind} = 'sale') AS "orderCount",
    count(*) FILTER (WHERE ${sales.kind} <> 'return') AS "saleCount",
    count(*) FILTER (WHERE ${sales.kind} = 'return') AS "returnCount",
    sum(${documentSign} * ${sales.totalCents}) AS "grossCents",
    sum(${documentSign} * ${sales.taxCents}) AS "taxCents",
    total(${sales.totalCents}) FILTER (WHERE ${sales.kind} = 'return') AS "returnedCents"
  FROM json_each(${JSON.stringify(spans)}) AS "span"
  CROSS JOIN ${sales} ON ${sales.status} = 'completed'
    AND ${sales.completedAt} BETWEEN "span"."value" ->> 'from' AND "span"."value" ->> 'to'
  GROUP BY "span"."key"
  ORDER BY "span"."key"`
