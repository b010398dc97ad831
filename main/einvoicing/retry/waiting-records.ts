/*
 * Selects the waiting e-invoices for a retry round, going round in a circle by counter, and counts
 * those still waiting.
 */
import { eq, sql } from 'drizzle-orm'
import { countRows, preparedSql, type Reader, type Slot } from '#main/runtime/index.ts'
import { zatcaInvoices } from '../tables.ts'

interface WaitingRecord {
  readonly id: string
  readonly icv: number
}

const selectWaiting = preparedSql(
  (deviceId: Slot<string>, afterIcv: Slot<number>, limit: Slot<number>) => sql<WaitingRecord>`
    SELECT "id", "icv" FROM "ZatcaInvoice" INDEXED BY "ZatcaInvoice_waiting_idx"
    WHERE "status" = 'submitted' AND "deviceId" = ${deviceId} AND "icv" > ${afterIcv}
    ORDER BY "icv" LIMIT ${limit}`,
)

/** The devices' waiting e-invoices by counter: first those after `afterIcv`, then from the lowest on. */
export function waitingRecords(
  db: Reader,
  deviceIds: readonly string[],
  afterIcv: number,
  limit: number,
): WaitingRecord[] {
  // Each device may fill the whole limit, because the merged list is cut only at the end.
  const after = (icv: number) =>
    deviceIds.flatMap(id => selectWaiting.all(db, id, icv, limit)).sort((one, other) => one.icv - other.icv)
  // With counters 1 to 28, `afterIcv` 25 and a limit of 25, this gives 26, 27, 28 and then 1 to
  // 22.
  return [...after(afterIcv), ...after(0).filter(({ icv }) => icv <= afterIcv)].slice(0, limit)
}

/** Of all devices, linked or not. */
export const countWaiting = (db: Reader): number =>
  countRows(db, zatcaInvoices, eq(zatcaInvoices.status, 'submitted'))
