import { attempt, type Db, recordDiagnostic, updateRow } from '#main/runtime/index.ts'
import { zatcaDevices } from '../tables.ts'
import type { DeviceClients } from './device-clients.ts'
import { getActiveDevices } from './device-records.ts'

/**
 * Retires the devices whose keys are lost, once a new one can issue. Until then they stay active, so that what is sold
 * meanwhile is due.
 */
export function setLostDevicesAside(db: Db, clients: DeviceClients): void {
  for (const device of getActiveDevices(db)) {
    if (clients.keyProblemOf(device) !== 'lost') continue
    attempt('zatca-set-aside', () => {
      // the file first: the start deletes what a retired device has under its own name
      clients.setAside(device.id)
      db.transaction(tx => updateRow(tx, zatcaDevices, device.id, { isActive: false }))
      recordDiagnostic('warn', 'zatca', `device ${device.id}: set aside, its keys are lost`)
    })
  }
}
