import { copyRows, type Reader, type Tx } from '#main/runtime/index.ts'
import { copyDevices, copySeller } from '../devices/copy-devices.ts'
import { zatcaAuditLogs, zatcaConfigurations, zatcaDevices } from '../tables.ts'
import { keepEInvoices } from './keep-e-invoices.ts'

/**
 * Takes over from the shop into its restored backup what belongs to the device and not to the moment: the seller, the
 * devices with their counters and certificates, the onboarding journal, and what was signed since the backup.
 */
export function keepEInvoicing(current: Reader, restored: Tx): void {
  const { id, currentIcv } = zatcaDevices
  const known = restored.select({ id, currentIcv }).from(zatcaDevices).all()
  // a shop that never had a device knows less than its backup
  if (!copyDevices(current, restored)) return
  // unlinking deletes them
  restored.delete(zatcaConfigurations).run()
  copySeller(current, restored)
  copyRows(current, restored, zatcaAuditLogs)
  keepEInvoices(current, restored, new Map(known.map(device => [device.id, device.currentIcv])))
}
