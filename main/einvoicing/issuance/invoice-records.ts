import { eq } from 'drizzle-orm'
import type { Invoice, SignedInvoice } from '#main/einvoice/index.ts'
import { insertRow, newId, prepared, type Reader, type Slot, type Tx } from '#main/runtime/index.ts'
import { zatcaInvoices, zatcaSubmissions } from '../tables.ts'
import type { SaleToIssue } from './sale-to-issue.ts'

/** In place of the hash of an invoice that could not be signed. */
export const UNSIGNED = 'unsigned'

const { id, saleId, deviceId, uuid, icv, invoiceSubtype, status, xmlHash, xmlBase64 } = zatcaInvoices
const columns = { id, saleId, deviceId, uuid, icv, invoiceSubtype, status, xmlHash, xmlBase64 }

/** What is needed to send an e-invoice. */
export type InvoiceRecord = Pick<typeof zatcaInvoices.$inferSelect, keyof typeof columns>

const selectById = prepared((db, recordId: Slot<string>) =>
  db.select(columns).from(zatcaInvoices).where(eq(id, recordId)),
)
const selectBySale = prepared((db, sale: Slot<string>) =>
  db.select(columns).from(zatcaInvoices).where(eq(saleId, sale)),
)

export const findRecord = (db: Reader, recordId: string): InvoiceRecord | undefined =>
  selectById.get(db, recordId)

export const findRecordOfSale = (db: Reader, sale: string): InvoiceRecord | undefined =>
  selectBySale.get(db, sale)

/** A sale with the invoice that it was mapped to. */
export interface MappedSale {
  readonly sale: SaleToIssue
  readonly deviceId: string
  readonly invoice: Invoice
}

export function insertSignedRecord(tx: Tx, mapped: MappedSale, signed: SignedInvoice): InvoiceRecord {
  const { customer } = mapped.sale
  const record = {
    ...recordOf(mapped),
    status: 'submitted',
    xmlHash: signed.invoiceHash,
    xmlBase64: signed.invoiceBase64,
    qrBase64: signed.qrTlvBase64,
    buyerSnapshotJson: customer ? JSON.stringify(customer) : null,
  } as const
  insertRow(tx, zatcaInvoices, record)
  return record
}

/** Keeps the invoice and the reason. It takes no counter: the next signed invoice gets the same one. */
export function insertFailedRecord(tx: Tx, mapped: MappedSale, reason: string): void {
  const { invoice } = mapped
  const record = recordOf(mapped)
  insertRow(tx, zatcaInvoices, {
    ...record,
    status: 'failed',
    xmlHash: UNSIGNED,
    xmlBase64: Buffer.from(JSON.stringify(invoice)).toString('base64'),
    qrBase64: 'pending',
    buyerSnapshotJson: invoice.buyer ? JSON.stringify(invoice.buyer) : null,
  })
  insertRow(tx, zatcaSubmissions, {
    zatcaInvoiceId: record.id,
    attemptNumber: 1,
    outcome: 'failed',
    responseBody: reason.slice(0, 4000),
  })
}

function recordOf({ sale, deviceId, invoice }: MappedSale) {
  const { subtotalCents, discountCents, taxCents, totalCents } = sale
  return {
    id: newId(),
    saleId: sale.id,
    deviceId,
    uuid: invoice.uuid,
    icv: invoice.invoiceCounterValue,
    pih: invoice.previousInvoiceHash,
    invoiceType: invoice.invoiceTypeCode,
    invoiceSubtype: invoice.invoiceSubType,
    issuedAt: sale.completedAt,
    sellerSnapshotJson: JSON.stringify(invoice.seller),
    lineSnapshotJson: JSON.stringify(sale.lines),
    totalSnapshotJson: JSON.stringify({ subtotalCents, discountCents, taxCents, totalCents }),
  }
}
