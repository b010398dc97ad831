import { desc, eq, sql } from 'drizzle-orm'
import { zatcaConfigurations, zatcaDevices, zatcaInvoices } from '#main/einvoicing/tables.ts'
import { findRow, nowMs, pause, prepared, preparedSql, type Reader, type Slot } from '#main/runtime/index.ts'
import type { SaleRecord } from '#main/sales/index.ts'
import { optionalRead } from './optional-read.ts'

const QR_WAIT_MS = 4000
const QR_STEP_MS = 250
/** An older sale without an e-invoice, such as one from before the onboarding, is not being signed now. */
const JUST_SOLD_MS = 60_000
/** What an e-invoice that could not be signed has in place of a QR payload. */
const NO_QR: readonly string[] = ['', 'pending', 'unsigned']

const selectEInvoice = prepared((db, saleId: Slot<string>) => {
  const { uuid, status, invoiceSubtype, qrBase64 } = zatcaInvoices
  return db
    .select({ uuid, status, invoiceSubtype, qrBase64 })
    .from(zatcaInvoices)
    .where(eq(zatcaInvoices.saleId, saleId))
})
const selectAnySigned = preparedSql(
  () => sql<unknown>`
    SELECT 1 FROM "ZatcaInvoice" INDEXED BY "ZatcaInvoice_signed_idx"
    WHERE "qrBase64" NOT IN ('', 'pending', 'unsigned') LIMIT 1`,
)
const selectActiveDevice = prepared(db =>
  db
    .select({ environment: zatcaDevices.environment })
    .from(zatcaDevices)
    .where(eq(zatcaDevices.isActive, true))
    .orderBy(desc(zatcaDevices.seq)),
)

/** What a document shows of its sale's e-invoice. */
export function readEInvoice(db: Reader, saleId: string) {
  const stored = optionalRead('e-invoice', () => selectEInvoice.get(db, saleId))
  if (!stored) return undefined
  return {
    uuid: stored.uuid,
    status: stored.status,
    signedQr: NO_QR.includes(stored.qrBase64) ? undefined : stored.qrBase64,
    clearancePending: stored.invoiceSubtype.startsWith('01') && stored.status !== 'accepted',
  }
}

/** A sale is signed in the background, so a receipt that is printed at once would miss its QR code. */
export async function waitForSignedQr(
  db: Reader,
  sale: Pick<SaleRecord, 'id' | 'completedAt'>,
  canSign: () => boolean,
): Promise<void> {
  if (sale.completedAt && nowMs() - Date.parse(sale.completedAt) > JUST_SOLD_MS) return
  function isStillToCome(): boolean {
    const eInvoice = readEInvoice(db, sale.id)
    // one that has failed is never signed again
    return !eInvoice?.signedQr && eInvoice?.status !== 'failed' && signsEInvoices(db, canSign)
  }
  for (let waitedMs = 0; waitedMs < QR_WAIT_MS && isStillToCome(); waitedMs += QR_STEP_MS)
    await pause(QR_STEP_MS)
}

const signsEInvoices = (db: Reader, canSign: () => boolean): boolean =>
  Boolean(optionalRead('e-invoice', () => selectActiveDevice.get(db) && selectAnySigned.get(db) && canSign()))

/** The seller as the active device registered it. */
export const zatcaSellerFallback = (db: Reader) =>
  optionalRead('seller', () => {
    const device = selectActiveDevice.get(db)
    if (!device) return undefined
    // "default" is from before each environment had a row of its own
    return (
      findRow(db, zatcaConfigurations, `default-${device.environment}`) ??
      findRow(db, zatcaConfigurations, 'default')
    )
  })
