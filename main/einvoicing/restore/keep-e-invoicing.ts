import { copyRows, type Reader, type Tx } from '#main/runtime/index.ts'
import { copyDevices, copySeller } from '../devices/copy-devices.ts'
import { zatcaAuditLogs, zatcaConfigurations, zatcaDevices } from '../tables.ts'
import { keepEInvoices } from './keep-e-invoices.ts'
import { keepReadable } from './keep-readable.ts'

/**
 * Takes over from the shop into its restored backup what belongs to the device and not to the moment: the seller, the
 * devices with their counters and certificates, the onboarding journal, and what was signed since the backup.
 */
export function keepEInvoicing(current: Reader, restored: Tx): void {
  const { id, currentIcv } = zatcaDevices
  const known = restored.select({ id, currentIcv }).from(zatcaDevices).all()
  const keep = (step: () => void) => keepReadable(restored, step)
  let hasDevices = true // also where their table can't be read
  keep(() => {
    hasDevices = copyDevices(current, restored)
  })
  // a shop that never had a device knows less than its backup
  if (!hasDevices) return
  keep(() => {
    restored.delete(zatcaConfigurations).run() // as unlinking does
    copySeller(current, restored)
  })
  keep(() => copyRows(current, restored, zatcaAuditLogs))
  keepEInvoices(current, restored, new Map(known.map(device => [device.id, device.currentIcv])))
}
