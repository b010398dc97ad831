import type { ZatcaDeviceForm } from '#contract/zatca-onboarding.ts'
import type { ZatcaKeyProblem } from '#contract/zatca-status.ts'
import type {
  EGSState,
  GatewayOptions,
  InvoiceDraft,
  SignedInvoice,
  ValidationResults,
  ZATCAClient,
  ZATCAEnvironment,
} from '#main/einvoice/index.ts'
import type { Db } from '#main/runtime/index.ts'
import { certificateExpiryFromToken } from './certificates/certificate-token.ts'
import { loadConfig, normalizeEnv, type ZatcaConfigurationRow } from './configuration.ts'
import { DeviceClients } from './device-clients.ts'
import { type CreatedDevice, createDevice, generateCsr } from './device-keys.ts'
import { type ChainLink, loadDevice, nextLinkOf } from './device-records.ts'
import { hideSecrets, secretsOf } from './hide-secrets.ts'
import { type CertificateRequest, type CertificateStep, obtainCertificate } from './obtain-certificate.ts'
import { DEVICE_NOT_FOUND, failed, type Operation, operationOf } from './operation.ts'
import type { OnUnknownEInvoices } from './reconcile.ts'
import { type GatewayAttempt, type SignedArtefacts, sendInvoice } from './send-invoice.ts'
import { signIntoChain, type WriteRecord } from './sign-into-chain.ts'
import type { DeviceStateFiles } from './state-files.ts'
import { deleteLeftSecrets, unlinkAll } from './unlink.ts'

/** Holds the device's secrets: never for the screens. */
export interface OnboardingState {
  readonly environment: ZATCAEnvironment
  readonly config: ZatcaConfigurationRow | undefined
  /** Empty when the state file can't be read. */
  readonly egsState: EGSState
  readonly keyProblem: ZatcaKeyProblem | null
}

/** The service's one way to the e-invoice library. Whoever signs or renews holds the issuance lock. */
export class ZatcaManager {
  readonly #db: Db
  readonly #clients: DeviceClients
  readonly #appVersion: string

  constructor(
    db: Db,
    files: DeviceStateFiles,
    appVersion: string,
    gateway?: GatewayOptions,
    onUnknownEInvoices?: OnUnknownEInvoices,
  ) {
    this.#db = db
    this.#clients = new DeviceClients(db, files, gateway, onUnknownEInvoices)
    this.#appVersion = appVersion
  }

  /** At start-up: a restored database can be behind the state files, and a crash can have left an unlinked one. */
  reconcileChainFromSecureStore(): void {
    this.#clients.reconcileAll()
    deleteLeftSecrets(this.#db, this.#clients)
  }

  /** Stores the row, the seller's configuration and a new key, or nothing. */
  createDevice(setup: ZatcaDeviceForm): Operation<CreatedDevice> {
    return createDevice(this.#db, this.#clients, setup, this.#appVersion)
  }

  generateCsr(deviceId: string): Operation<{ csr: string }> {
    return generateCsr(this.#db, this.#clients, deviceId)
  }

  unlinkAll(): { devices: number } {
    return unlinkAll(this.#db, this.#clients)
  }

  /** For reading only. Undefined without a row; fails when the configuration has no valid VAT number. */
  restoreClient(deviceId: string): ZATCAClient | undefined {
    const device = loadDevice(this.#db, deviceId)
    return device && this.#clients.restore(device)
  }

  onboardingState(deviceId: string): OnboardingState | undefined {
    const device = loadDevice(this.#db, deviceId)
    if (!device) return undefined
    const environment = normalizeEnv(device.environment)
    const stored = this.#clients.stateOf(device)
    return {
      environment,
      config: loadConfig(this.#db, environment),
      egsState: stored.kind === 'found' ? stored.state.egsState : {},
      keyProblem: this.#clients.keyProblemOf(device),
    }
  }

  /** False for an unknown or unlinked device, and while its state file can't be read. */
  hasProductionCredentials(deviceId: string): boolean {
    const egsState = this.onboardingState(deviceId)?.egsState
    return Boolean(egsState?.privateKey && egsState.productionCertificate && egsState.productionSecret)
  }

  /** Why the device can neither sign nor send. What was unlinked has lost its keys. */
  keyProblemOf(deviceId: string): ZatcaKeyProblem | null {
    const device = loadDevice(this.#db, deviceId)
    return device?.isActive ? this.#clients.keyProblemOf(device) : 'lost'
  }

  /** They stayed on another computer; damaged ones are here. */
  lacksKeyFileOf(deviceId: string): boolean {
    const device = loadDevice(this.#db, deviceId)
    return device !== undefined && this.#clients.stateOf(device).kind === 'missing'
  }

  /** The keys of a linked device lie on this computer, also when the database doesn't know it any more. */
  holdsCertifiedDevice(): boolean {
    return this.#clients.holdsCertifiedDevice()
  }

  /** Asks nothing of the gateway. */
  testConnection(deviceId: string): { success: true } | { success: false; error: string } {
    if (!loadDevice(this.#db, deviceId)) return DEVICE_NOT_FOUND
    return this.hasProductionCredentials(deviceId)
      ? { success: true }
      : failed('No production credentials — onboard first')
  }

  startOnboarding(deviceId: string, otp: string): Promise<CertificateStep> {
    return this.#obtain(deviceId, { type: 'compliance', otp, ask: client => client.startOnboarding(otp) })
  }

  async checkCompliance(deviceId: string, invoice: InvoiceDraft): Promise<Operation<ValidationResults>> {
    const client = this.restoreClient(deviceId)
    if (!client) return DEVICE_NOT_FOUND
    const checked = operationOf(await client.checkInvoiceCompliance(invoice))
    return hideSecrets(secretsOf(client.getEGS().getState()), checked)
  }

  finishOnboarding(deviceId: string): Promise<CertificateStep> {
    return this.#obtain(deviceId, { type: 'production', ask: client => client.finishOnboarding() })
  }

  /** The compliance certificate is kept even if the second half fails: its one-time password is spent. */
  async onboard(deviceId: string, otp: string): Promise<CertificateStep> {
    const started = await this.startOnboarding(deviceId, otp)
    return started.success ? this.finishOnboarding(deviceId) : started
  }

  async renewProductionCertificate(
    deviceId: string,
    otp: string,
  ): Promise<Operation<{ requestId: string; expiresAt: string | null }>> {
    if (!loadDevice(this.#db, deviceId)) return DEVICE_NOT_FOUND
    if (!this.hasProductionCredentials(deviceId))
      return failed('No production certificate yet — finish onboarding first')
    const ask = (client: ZATCAClient) => client.renewCertificate(otp)
    const renewed = await this.#obtain(deviceId, { type: 'production', otp, ask })
    if (!renewed.success) return failed(renewed.error)
    const { requestId, binarySecurityToken } = renewed.data
    const expiresAt = certificateExpiryFromToken(binarySecurityToken)
    return { success: true, data: { requestId: String(requestId), expiresAt } }
  }

  /** The counter and previous hash that the device's next invoice will get. */
  nextInChain(deviceId: string): ChainLink | undefined {
    const device = this.restoreClient(deviceId) && loadDevice(this.#db, deviceId)
    return device && nextLinkOf(device)
  }

  /** Signs the device's next invoice, and commits its counter and hash together with what `writeRecord` writes. */
  signAndRecord<Written>(
    deviceId: string,
    invoice: InvoiceDraft,
    writeRecord: WriteRecord<Written>,
  ): Promise<Operation<Written>> {
    return signIntoChain(this.#db, this.#clients, deviceId, invoice, writeRecord)
  }

  /** Uses up a counter and leaves no record. */
  signInvoice(deviceId: string, invoice: InvoiceDraft): Promise<Operation<SignedInvoice>> {
    return this.signAndRecord(deviceId, invoice, (_tx, signed) => signed)
  }

  /** Succeeds once the invoice is signed, accepted or not. Its counter is on the disk before it is sent. */
  async submitInvoice(
    deviceId: string,
    invoice: InvoiceDraft,
  ): Promise<Operation<GatewayAttempt<SignedInvoice>>> {
    const signed = await this.signInvoice(deviceId, invoice)
    return signed.success
      ? this.retryWithSignedInvoice(deviceId, signed.data, invoice.invoiceSubType)
      : signed
  }

  /** Sends an invoice that is already signed; succeeds whatever the gateway answers. */
  async retryWithSignedInvoice<Signed extends SignedArtefacts>(
    deviceId: string,
    signed: Signed,
    subtype: string,
  ): Promise<Operation<GatewayAttempt<Signed>>> {
    const client = this.restoreClient(deviceId)
    return client ? { success: true, data: await sendInvoice(client, signed, subtype) } : DEVICE_NOT_FOUND
  }

  #obtain(deviceId: string, request: CertificateRequest): Promise<CertificateStep> {
    return obtainCertificate(this.#db, this.#clients, deviceId, request)
  }
}
