import { setImmediate } from 'node:timers/promises'
import { inArray, type SQL, sql } from 'drizzle-orm'
import type { ZatcaMonitorFilter } from '#contract/zatca-monitor.ts'
import { contains, inSlices, type Reader, where } from '#main/runtime/index.ts'
import { findInvoiceIds } from '#main/sales/index.ts'
import { sales } from '#main/sales/tables.ts'
import { zatcaInvoices } from '../tables.ts'
import { FILTERS } from './filters.ts'

/** Under a millisecond of work, or about a hundred pages of an index that is still on the disk. */
const COUNTED_AT_ONCE = 10_000
const MAX_SEARCHED_SALES = 500
const LOOKED_UP_AT_ONCE = 50

/** A record's place in the list, which shows the greatest first. */
interface Place {
  readonly issuedAt: string
  readonly icv: number
  readonly seq: number
}

/** The records that a query has found, newest first. */
interface Found {
  readonly total: number
  /** The `seq` of each record on one page. */
  page(rows: { readonly limit: number; readonly offset: number }): number[]
}

/**
 * Counts a filter's records in steps, between which other requests run. A page is read from the step that it lies
 * in, so the last one costs no more than the first.
 */
export async function findByFilter(
  db: Reader,
  filter: ZatcaMonitorFilter,
  step = COUNTED_AT_ONCE,
): Promise<Found> {
  const stepEnds: Place[] = []
  const afterSteps = (steps: number) => recordsAfter(filter, stepEnds[steps - 1])
  for (;;) {
    await setImmediate()
    const [end] = placesOf(db, afterSteps(stepEnds.length), 1, step - 1)
    if (!end) break
    stepEnds.push(end)
  }
  const { rest } = db.get<{ rest: number }>(sql`SELECT count(*) AS "rest" ${afterSteps(stepEnds.length)}`)
  return {
    total: stepEnds.length * step + rest,
    page({ limit, offset }) {
      const steps = Math.min(Math.floor(offset / step), stepEnds.length)
      return placesOf(db, afterSteps(steps), limit, offset - steps * step).map(({ seq }) => seq)
    },
  }
}

function recordsAfter(filter: ZatcaMonitorFilter, place: Place | undefined): SQL {
  const { condition, index } = FILTERS[filter]
  const isOlder = place && sql`("issuedAt", "icv", "seq") < (${place.issuedAt}, ${place.icv}, ${place.seq})`
  return sql`FROM "ZatcaInvoice" INDEXED BY ${sql.identifier(index)} ${where(condition, isOlder)}`
}

const placesOf = (db: Reader, records: SQL, limit: number, offset: number): Place[] =>
  db.all<Place>(sql`
    SELECT "issuedAt", "icv", "seq" ${records}
    ORDER BY "issuedAt" DESC, "icv" DESC, "seq" DESC LIMIT ${limit} OFFSET ${offset}`)

/** A filter's records among the newest 500 sales whose number contains the text. */
export async function findByNumber(db: Reader, filter: ZatcaMonitorFilter, search: string): Promise<Found> {
  const condition = contains(sales.invoiceNumber, search)
  const saleIds = await findInvoiceIds(db, { condition }, { most: MAX_SEARCHED_SALES })
  const { issuedAt, icv, seq, saleId } = zatcaInvoices
  const found: Place[] = []
  for await (const ids of inSlices(saleIds, LOOKED_UP_AT_ONCE)) {
    // the filter is a column here: as a condition it could lead SQLite through all records of a status
    const records = db
      .select({ issuedAt, icv, seq, matches: sql<number>`${FILTERS[filter].condition}` })
      .from(zatcaInvoices)
      .where(inArray(saleId, ids))
      .all()
    found.push(...records.filter(({ matches }) => matches))
  }
  found.sort((a, b) => Date.parse(b.issuedAt) - Date.parse(a.issuedAt) || b.icv - a.icv || b.seq - a.seq)
  return {
    total: found.length,
    page: ({ limit, offset }) => found.slice(offset, offset + limit).map(place => place.seq),
  }
}
