/*
 * Sends one signed e-invoice to the gateway a single time and stores what came of it. The
 * manager's reply becomes a verdict in readAnswer, and storeAttempt then writes the attempt row
 * and the invoice's status in one transaction. No transaction is open while the gateway is
 * awaited, so another attempt can settle the same invoice meanwhile. That is why the stored status
 * is read again and not taken from the record passed in.
 */
import { and, count, eq, isNull } from 'drizzle-orm'
import {
  type Db,
  insertRow,
  mustExist,
  prepared,
  type Reader,
  recordError,
  recordZatcaTrace,
  type Slot,
  type Tx,
  updateRow,
} from '#main/runtime/index.ts'
import type { ZatcaManager } from '../devices/manager.ts'
import { submissionTypeOf } from '../devices/send-invoice.ts'
import { type ZatcaInvoiceStatus, zatcaInvoices, zatcaSubmissions } from '../tables.ts'
import { extractQrFromInvoiceXml } from './cleared-qr.ts'
import type { InvoiceRecord } from './invoice-records.ts'
import { type Attempt, handled } from './outcome.ts'
import { readAnswer, type Verdict } from './read-answer.ts'
import { shortHash } from './short-hash.ts'
import { submissionBody } from './stored-answer.ts'

const countAttempts = prepared((db, recordId: Slot<string>) =>
  db.select({ total: count() }).from(zatcaSubmissions).where(eq(zatcaSubmissions.zatcaInvoiceId, recordId)),
)
const selectStatus = prepared((db, recordId: Slot<string>) =>
  db.select({ status: zatcaInvoices.status }).from(zatcaInvoices).where(eq(zatcaInvoices.id, recordId)),
)

/** Sends the stored invoice, byte for byte as it was signed, and keeps the answer. Never rejects. */
export async function submitOnce(db: Db, manager: ZatcaManager, record: InvoiceRecord): Promise<Attempt> {
  const { id, saleId, deviceId, uuid, xmlHash, xmlBase64, invoiceSubtype } = record
  try {
    const type = submissionTypeOf(invoiceSubtype)
    // This number is only for the trace. It is counted again when the attempt is stored, since an
    // overlapping attempt may have been added by then.
    recordZatcaTrace('ZATCA_SUBMIT', { saleId, type, hash: shortHash(xmlHash), attempt: nextAttempt(db, id) })
    const signed = { invoiceHash: xmlHash, uuid, invoiceBase64: xmlBase64 }
    const verdict = readAnswer(await manager.retryWithSignedInvoice(deviceId, signed, invoiceSubtype))
    const status = db.transaction(tx => storeAttempt(tx, id, verdict))
    recordZatcaTrace('ZATCA_RESPONSE', { saleId, status, httpStatus: verdict.answer.httpStatus ?? 'none' })
    return { outcome: handled(record, status), isGatewayOut: verdict.isGatewayOut }
  } catch (failure) {
    // A failure while storing also ends here. The transaction is then rolled back, and the caller
    // gets the status that the record had at the start, with isGatewayOut left out.
    recordError('zatca-pos-submit', failure)
    return { outcome: handled(record, record.status) }
  }
}

/**
 * With two attempts stored the next is number 3. This relies on the rows staying in the table.
 */
const nextAttempt = (db: Reader, recordId: string): number =>
  (countAttempts.get(db, recordId)?.total ?? 0) + 1

/** Attempts can overlap: the first answer that settles the e-invoice stands. Returns its status. */
function storeAttempt(
  tx: Tx,
  recordId: string,
  { status, answer, clearedXmlBase64 }: Verdict,
): ZatcaInvoiceStatus {
  // The row is added even when the invoice is already settled, so late answers can still be looked
  // up.
  insertRow(tx, zatcaSubmissions, {
    zatcaInvoiceId: recordId,
    attemptNumber: nextAttempt(tx, recordId),
    responseStatus: answer.httpStatus?.toString() ?? null,
    outcome: status === 'submitted' ? 'failed' : status,
    responseBody: submissionBody(answer),
  })
  const before = mustExist(selectStatus.get(tx, recordId)).status
  // Only submitted gives way: submitted with a verdict of accepted becomes accepted, while
  // accepted with a late rejected stays accepted.
  const after = before === 'submitted' ? status : before
  if (after !== before) updateRow(tx, zatcaInvoices, recordId, { status: after })
  // also when another attempt's 409 came first: only this answer has the cleared invoice
  if (after === 'accepted' && clearedXmlBase64) storeClearedInvoice(tx, recordId, clearedXmlBase64)
  return after
}

function storeClearedInvoice(tx: Tx, recordId: string, clearedXmlBase64: string): void {
  // The condition on null keeps the first cleared invoice when a second one arrives. If no QR code
  // is found in the XML, undefined makes Drizzle leave that column as it is.
  tx.update(zatcaInvoices)
    .set({ clearedXmlBase64, qrBase64: extractQrFromInvoiceXml(clearedXmlBase64) ?? undefined })
    .where(and(eq(zatcaInvoices.id, recordId), isNull(zatcaInvoices.clearedXmlBase64)))
    .run()
}
