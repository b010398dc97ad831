import { setImmediate } from 'node:timers/promises'
import { type SQL, sql } from 'drizzle-orm'
import type { ZatcaStatus } from '#contract/zatca-status.ts'
import type { Reader } from '#main/runtime/index.ts'

/** Counter values in one step. A year's index, read at once after a start, would hold the till for 200 ms. */
const COUNTED_AT_ONCE = 10_000

// The indexes are named: where one device has all the rows, SQLite would rather read the whole table.
const BY_DEVICE = sql`"ZatcaInvoice" INDEXED BY "ZatcaInvoice_deviceId_icv_idx"`
const BY_STATUS = sql`"ZatcaInvoice" INDEXED BY "ZatcaInvoice_status_issuedAt_idx"`
const WAITING = sql`"ZatcaInvoice" INDEXED BY "ZatcaInvoice_waiting_idx"`

/** Counts a device's e-invoices in the indexes alone, in steps between which other requests run. */
export async function invoiceStats(db: Reader, deviceId: string): Promise<ZatcaStatus['stats']> {
  const ofDevice = sql`"deviceId" = ${deviceId}`
  const count = (records: SQL) =>
    db.get<{ total: number }>(sql`SELECT count(*) AS "total" FROM ${records}`).total
  const nextCounter = (from: number) =>
    db.get<{ icv: number | null }>(
      sql`SELECT min("icv") AS "icv" FROM ${BY_DEVICE} WHERE ${ofDevice} AND "icv" >= ${from}`,
    ).icv

  let totalInvoices = 0
  // "pending" counts as waiting too; no version so far writes it, so this needs no steps
  let pending = count(sql`${BY_STATUS} WHERE "status" = 'pending' AND ${ofDevice}`)
  for (let from = nextCounter(0); from !== null; from = nextCounter(from + COUNTED_AT_ONCE)) {
    const inStep = sql`"icv" >= ${from} AND "icv" < ${from + COUNTED_AT_ONCE}`
    const own = sql`${BY_DEVICE} WHERE ${ofDevice} AND ${inStep}`
    totalInvoices += count(own)
    pending += count(
      sql`${WAITING} WHERE "status" = 'submitted' AND ${inStep} AND +"seq" IN (SELECT "seq" FROM ${own})`,
    )
    await setImmediate()
  }
  // within a device, the order of the counter is the order of creation
  const [newest] = db.all<{ createdAt: string }>(
    sql`SELECT "createdAt" FROM ${BY_DEVICE} WHERE ${ofDevice} ORDER BY "icv" DESC, "seq" DESC LIMIT 1`,
  )
  return { totalInvoices, pending, lastInvoiceAt: newest?.createdAt ?? null }
}
