import { refusal } from '#contract/domain-error.ts'
import { attempt, type Db, recordError, updateRow } from '#main/runtime/index.ts'
import { zatcaConfigurations, zatcaDevices } from '../tables.ts'
import type { DeviceClients } from './device-clients.ts'
import { deviceMessages } from './device-messages.ts'
import { getActiveDevices, getUnlinkedDevices } from './device-records.ts'

export function unlinkAll(db: Db, clients: DeviceClients): { devices: number } {
  // oldest first: stopping halfway must not make an older device the one that issues
  const devices = getActiveDevices(db).toReversed()
  for (const { id } of devices) unlink(db, clients, id)
  db.transaction(tx => tx.delete(zatcaConfigurations).run())
  return { devices: devices.length }
}

/** The row comes first: if it can't be written, the device keeps its keys and goes on issuing. */
function unlink(db: Db, clients: DeviceClients, deviceId: string): void {
  const setActive = (isActive: boolean) =>
    db.transaction(tx => updateRow(tx, zatcaDevices, deviceId, { isActive }))
  setActive(false)
  try {
    clients.delete(deviceId)
  } catch (failure) {
    recordError('zatca-unlink', failure)
    setActive(true) // so that the next try finds it
    throw refusal(deviceMessages.keysNotDeleted)
  }
}

/** A crash while unlinking can leave a device's state file behind. */
export function deleteLeftSecrets(db: Db, clients: DeviceClients): void {
  for (const { id } of getUnlinkedDevices(db)) attempt('zatca-unlink', () => clients.delete(id))
}
