import { refusal } from '#contract/domain-error.ts'
import type { ZatcaCreatedDevice, ZatcaDeviceForm } from '#contract/zatca-onboarding.ts'
import { attempt, type Db, insertRow, newId } from '#main/runtime/index.ts'
import { zatcaDevices } from '../tables.ts'
import { activeCertificates } from './certificates/certificate-records.ts'
import { saveEgsConfig } from './configuration.ts'
import type { DeviceClients } from './device-clients.ts'
import { loadDevice } from './device-records.ts'
import { newSerialNumber, SOLUTION_NAME, unitOfSetup } from './egs-unit.ts'
import { DEVICE_NOT_FOUND, DEVICE_UNLINKED, failed, type Operation, STATE_UNREADABLE } from './operation.ts'

export const KEY_IS_CERTIFIED =
  'صدرت شهادة لهذا الجهاز بمفتاحه الحالي — لا يُنشأ مفتاح جديد. فك الربط أولًا إن أردت البدء من جديد.'

export type CreatedDevice = Omit<ZatcaCreatedDevice, 'success'>

/** The rows come last: a device without a key would take the place of the one that issues. */
export function createDevice(
  db: Db,
  clients: DeviceClients,
  setup: ZatcaDeviceForm,
  appVersion: string,
): Operation<CreatedDevice> {
  const { environment, commonName, egsSerialNumber = newSerialNumber(appVersion) } = setup
  const client = clients.create(environment, unitOfSetup(setup, egsSerialNumber, appVersion))
  const generated = client.getEGS().generateKeysAndCSR(SOLUTION_NAME)
  if (!generated.success) return failed(generated.error.message)
  const id = newId()
  try {
    clients.persist(id, client)
    db.transaction(tx => {
      insertRow(tx, zatcaDevices, { id, commonName, egsSerialNumber, environment })
      saveEgsConfig(tx, setup)
    })
  } catch (failure) {
    attempt('zatca-state', () => clients.delete(id))
    throw failure
  }
  return { success: true, data: { deviceId: id, egsSerialNumber, csr: generated.data.csr } }
}

/** Replaces the device's key and request. Throws a refusal where the old key has, or may have, a certificate. */
export function generateCsr(db: Db, clients: DeviceClients, deviceId: string): Operation<{ csr: string }> {
  const device = loadDevice(db, deviceId)
  if (!device) return DEVICE_NOT_FOUND
  if (!device.isActive) throw refusal(DEVICE_UNLINKED)
  if (clients.stateOf(device).kind === 'unreadable') throw refusal(STATE_UNREADABLE)
  const draft = clients.draftOf(device)
  const { complianceCertificate, productionCertificate } = draft.getEGS().getState()
  // the rows count too: without its file, nobody knows how far this device's chain really went
  if (complianceCertificate || productionCertificate || activeCertificates(db, deviceId).length > 0)
    throw refusal(KEY_IS_CERTIFIED)
  const generated = draft.getEGS().generateKeysAndCSR(SOLUTION_NAME)
  if (!generated.success) return failed(generated.error.message)
  clients.persist(deviceId, draft)
  return { success: true, data: { csr: generated.data.csr } }
}
