import { refusal } from '#contract/domain-error.ts'
import { type Db, recordError, updateRow } from '#main/runtime/index.ts'
import { zatcaConfigurations, zatcaDevices } from '../tables.ts'
import type { DeviceClients } from './device-clients.ts'
import { getActiveDevices } from './device-records.ts'

/** A device whose secrets can't be deleted stays linked, so that the next try finds it. */
export function unlinkAll(db: Db, clients: DeviceClients): { devices: number } {
  // oldest first: stopping halfway must not make an older device the one that issues
  const devices = getActiveDevices(db).toReversed()
  for (const { id } of devices) {
    deleteSecrets(clients, id)
    db.transaction(tx => updateRow(tx, zatcaDevices, id, { isActive: false }))
  }
  db.transaction(tx => tx.delete(zatcaConfigurations).run())
  return { devices: devices.length }
}

function deleteSecrets(clients: DeviceClients, deviceId: string): void {
  try {
    clients.delete(deviceId)
  } catch (failure) {
    recordError('zatca-unlink', failure)
    throw refusal(
      'تعذّر حذف ملف مفاتيح الجهاز، فلم يكتمل فك الربط. أغلق أي برنامج يستخدم الملف ثم أعد المحاولة.',
    )
  }
}
