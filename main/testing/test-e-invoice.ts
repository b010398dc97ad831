import { zatcaDevices, zatcaInvoices } from '#main/einvoicing/tables.ts'
import { type Db, insertRow, newId } from '#main/runtime/index.ts'

/** An active production device, unless the fields say otherwise. Returns its id. */
export function insertDevice(db: Db, fields: Partial<typeof zatcaDevices.$inferInsert> = {}): string {
  const id = newId()
  const device = { id, commonName: 'Till', egsSerialNumber: id, environment: 'production' }
  db.transaction(tx => insertRow(tx, zatcaDevices, { ...device, ...fields }))
  return id
}

/** The record of an accepted simplified invoice, unless the fields say otherwise. Nothing is signed. */
export function insertEInvoice(
  db: Db,
  fields: Partial<typeof zatcaInvoices.$inferInsert> & { saleId: string; deviceId: string },
): void {
  const chain = { uuid: newId(), icv: 1, pih: '', xmlHash: 'aGFzaA==', xmlBase64: '', qrBase64: 'c2lnbmVk' }
  const kind = { invoiceType: '388', invoiceSubtype: '0200000', status: 'accepted' } as const
  const snapshots = { sellerSnapshotJson: '{}', lineSnapshotJson: '[]', totalSnapshotJson: '{}' }
  const issuedAt = '2027-03-01T09:00:00.000Z'
  db.transaction(tx => insertRow(tx, zatcaInvoices, { ...chain, ...kind, ...snapshots, issuedAt, ...fields }))
}
