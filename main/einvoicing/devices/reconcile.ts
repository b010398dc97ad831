import type { EGSState, ZATCAClientState } from '#main/einvoice/index.ts'
import { type Db, recordDiagnostic, type Tx, updateRow } from '#main/runtime/index.ts'
import { zatcaDevices } from '../tables.ts'
import { activeCertificates, storeCertificate } from './certificates/certificate-records.ts'
import type { ZatcaDeviceRow } from './device-records.ts'

/** Told in the transaction that moves a device's counter forward: so many documents were signed that the database lacks. */
export type OnUnknownEInvoices = (tx: Tx, count: number) => void

/** Brings a database that is older than the device's state file up to it. A counter never moves back. */
export function reconcileDevice(
  db: Db,
  device: ZatcaDeviceRow,
  state: ZATCAClientState,
  onUnknownEInvoices?: OnUnknownEInvoices,
): void {
  const { id, currentIcv } = device
  const { invoiceCounter, previousInvoiceHash, egsState } = state
  const isBehind = Boolean(previousInvoiceHash) && invoiceCounter > currentIcv
  db.transaction(tx => {
    if (isBehind) {
      updateRow(tx, zatcaDevices, id, { currentIcv: invoiceCounter, lastPih: previousInvoiceHash })
      onUnknownEInvoices?.(tx, invoiceCounter - currentIcv)
    }
    recordHeldCertificates(tx, id, egsState)
  })
  if (isBehind)
    recordDiagnostic(
      'warn',
      'zatca',
      `device ${id}: ICV moved forward ${currentIcv} -> ${invoiceCounter} from the secure state (database restored)`,
    )
}

/** The portal, the expiry alert and the catching up of missed sales go by the rows, not by the file. */
function recordHeldCertificates(tx: Tx, deviceId: string, egsState: EGSState): void {
  for (const type of ['compliance', 'production'] as const) {
    const token = egsState[`${type}Certificate`]
    const [active, ...more] = activeCertificates(tx, deviceId, type)
    if (!token || (active?.binarySecurityToken === token && more.length === 0)) continue
    storeCertificate(
      tx,
      deviceId,
      type,
      token,
      type === 'compliance' ? egsState.complianceRequestId : undefined,
    )
  }
}
