import { and, eq, gt, isNull } from 'drizzle-orm'
import {
  copyGivenRows,
  findRow,
  mustExist,
  prepared,
  type Reader,
  type Slot,
  type Tx,
  updateRow,
} from '#main/runtime/index.ts'
import { insertLostSale } from '#main/sales/index.ts'
import { sales } from '#main/sales/tables.ts'
import { zatcaDevices, zatcaInvoices, zatcaSubmissions } from '../tables.ts'
import { keepReadable } from './keep-readable.ts'

const { id, saleId, deviceId, icv, status } = zatcaInvoices

/**
 * Brings a restored backup up to what the tax authority knows. A sale that it has must not be signed again, and an
 * e-invoice that still waits has to arrive, also when its sale is lost. `counters` are the devices' in the backup.
 */
export function keepEInvoices(current: Reader, restored: Tx, counters: ReadonlyMap<string, number>): void {
  const waiting = restored.select({ id }).from(zatcaInvoices).where(eq(status, 'submitted')).all()
  for (const record of waiting) keepReadable(restored, () => keepAnswer(current, restored, record.id))

  for (const device of restored.select({ id: zatcaDevices.id }).from(zatcaDevices).all())
    keepReadable(restored, () => {
      for (const record of issuedSince(current, device.id, counters.get(device.id) ?? 0)) {
        const hasSale = selectUnissued.get(restored, record.saleId) !== undefined
        if (hasSale || record.status === 'submitted')
          keepReadable(restored, () => keepIssued(current, restored, record.id, hasSale))
      }
    })
}

const issuedSince = (current: Reader, device: string, counter: number) =>
  current
    .select({ id, saleId, status })
    .from(zatcaInvoices)
    .where(and(eq(deviceId, device), gt(icv, counter)))
    .all()

/** The sale, if the backup has it completed and without an e-invoice. */
const selectUnissued = prepared((db, sale: Slot<string>) =>
  db
    .select({ id: sales.id })
    .from(sales)
    .leftJoin(zatcaInvoices, eq(saleId, sales.id))
    .where(and(eq(sales.id, sale), eq(sales.status, 'completed'), isNull(id))),
)

function keepIssued(current: Reader, restored: Tx, recordId: string, hasSale: boolean): void {
  const record = mustExist(findRow(current, zatcaInvoices, recordId))
  const saleId = hasSale
    ? record.saleId
    : insertLostSale(restored, mustExist(findRow(current, sales, record.saleId)))
  copyGivenRows(restored, zatcaInvoices, [{ ...record, saleId }])
  keepAttempts(current, restored, recordId)
}

/** What has come of an e-invoice that waited when the backup was made. */
function keepAnswer(current: Reader, restored: Tx, recordId: string): void {
  const { status, clearedXmlBase64, qrBase64 } = findRow(current, zatcaInvoices, recordId) ?? {}
  if (status) updateRow(restored, zatcaInvoices, recordId, { status, clearedXmlBase64, qrBase64 })
  keepAttempts(current, restored, recordId)
}

function keepAttempts(current: Reader, restored: Tx, recordId: string): void {
  const ofRecord = eq(zatcaSubmissions.zatcaInvoiceId, recordId)
  copyGivenRows(restored, zatcaSubmissions, current.select().from(zatcaSubmissions).where(ofRecord).all())
}
