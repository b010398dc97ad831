import type { CSID, Result, ZATCAClient } from '#main/einvoice/index.ts'
import type { Db } from '#main/runtime/index.ts'
import { type CertificateType, storeCertificate } from './certificates/certificate-records.ts'
import { type Verification, verifyIssued } from './certificates/verify-certificate.ts'
import type { DeviceClients } from './device-clients.ts'
import { deviceMessages, keyMessageOf } from './device-messages.ts'
import { loadDevice } from './device-records.ts'
import { hideSecrets, secretsOf } from './hide-secrets.ts'
import { DEVICE_NOT_FOUND, failed, type Operation } from './operation.ts'
import { setLostDevicesAside } from './set-aside.ts'

/** The secret is left out: it goes only into the state file. */
type IssuedCertificate = Omit<CSID, 'secret'> & { readonly verification: Verification }
export type CertificateStep = Operation<IssuedCertificate, { readonly verification: Verification }>

export interface CertificateRequest {
  readonly type: CertificateType
  readonly otp?: string
  readonly ask: (client: ZATCAClient) => Promise<Result<CSID>>
}

/** The device stays as it was unless the certificate is issued, passes its verification and reaches the disk. */
export async function obtainCertificate(
  db: Db,
  clients: DeviceClients,
  deviceId: string,
  { type, otp, ask }: CertificateRequest,
): Promise<CertificateStep> {
  const device = loadDevice(db, deviceId)
  if (!device) return DEVICE_NOT_FOUND
  if (!device.isActive) return failed(deviceMessages.deviceUnlinked.ar)
  const problem = clients.keyProblemOf(device)
  if (problem) return failed(keyMessageOf(problem).ar)
  const draft = clients.draftOf(device)
  const issued = await ask(draft)
  const egs = draft.getEGS()
  const state = egs.getState()
  if (!issued.success)
    return failed(hideSecrets([...secretsOf(state), ...(otp ? [otp] : [])], issued.error.message))

  const { secret: _, ...certificate } = issued.data
  const verification = verifyIssued({
    token: certificate.binarySecurityToken,
    publicKeyPem: state.publicKey,
    vatNumber: egs.getUnitInfo().vatNumber,
    environment: egs.getEnvironment(),
  })
  if (!verification.ok) return { success: false, error: verification.error, data: { verification } }
  // unlinking doesn't wait for the gateway, and its deleted secrets must not come back
  if (!loadDevice(db, deviceId)?.isActive) return failed(deviceMessages.deviceUnlinked.ar)
  // the file first: the secret can't be asked for again, while a missing row is added at the next start
  clients.persist(deviceId, draft)
  db.transaction(tx =>
    storeCertificate(tx, deviceId, type, certificate.binarySecurityToken, certificate.requestId),
  )
  if (type === 'production') setLostDevicesAside(db, clients)
  return { success: true, data: { ...certificate, verification } }
}
