import { recordDiagnostic, type Tx, updateRow } from '#main/runtime/index.ts'
import { zatcaDevices } from '../tables.ts'
import type { DeviceClients } from './device-clients.ts'
import { getActiveDevices } from './device-records.ts'

/**
 * Retires the devices whose keys stayed on another computer, once a new one can issue. Until then they stay active, so
 * that what is sold meanwhile is due.
 */
export function setLostDevicesAside(tx: Tx, clients: DeviceClients): void {
  for (const device of getActiveDevices(tx)) {
    if (!clients.hasLostKeys(device)) continue
    updateRow(tx, zatcaDevices, device.id, { isActive: false })
    recordDiagnostic('warn', 'zatca', `device ${device.id}: set aside, its keys are not on this computer`)
  }
}
