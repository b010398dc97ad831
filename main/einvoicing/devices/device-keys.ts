import { AuthDomainError, refusal } from '#contract/domain-error.ts'
import type { ZatcaCreatedDevice, ZatcaDeviceForm } from '#contract/zatca-onboarding.ts'
import { attempt, type Db, insertRow, newId } from '#main/runtime/index.ts'
import { zatcaDevices } from '../tables.ts'
import { activeCertificates } from './certificates/certificate-records.ts'
import { saveEgsConfig } from './configuration.ts'
import type { DeviceClients } from './device-clients.ts'
import { deviceMessages, keyMessageOf } from './device-messages.ts'
import { loadDevice } from './device-records.ts'
import { newSerialNumber, SOLUTION_NAME, unitOfSetup } from './egs-unit.ts'
import { DEVICE_NOT_FOUND, failed, type Operation } from './operation.ts'

/** A class of its own, because the journal words it differently. */
export class KeyIsCertified extends AuthDomainError {
  constructor() {
    super('VALIDATION_FAILED', deviceMessages.keyCertified)
  }
}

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
  if (!device.isActive) throw refusal(deviceMessages.deviceUnlinked)
  const problem = clients.keyProblemOf(device)
  // a file that is gone can't be overwritten
  if (problem && clients.stateOf(device).kind !== 'missing') throw refusal(keyMessageOf(problem))
  const draft = clients.draftOf(device)
  const { complianceCertificate, productionCertificate } = draft.getEGS().getState()
  // the rows count too: without its file, nobody knows how far this device's chain really went
  if (complianceCertificate || productionCertificate || activeCertificates(db, deviceId).length > 0)
    throw new KeyIsCertified()
  const generated = draft.getEGS().generateKeysAndCSR(SOLUTION_NAME)
  if (!generated.success) return failed(generated.error.message)
  clients.persist(deviceId, draft)
  return { success: true, data: { csr: generated.data.csr } }
}
