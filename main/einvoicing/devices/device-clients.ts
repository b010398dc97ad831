import type { ZatcaKeyProblem } from '#contract/zatca-status.ts'
import {
  type EGSState,
  type EGSUnitInfo,
  type GatewayOptions,
  ZATCAClient,
  type ZATCAEnvironment,
} from '#main/einvoice/index.ts'
import { attempt, type Db, recordDiagnostic } from '#main/runtime/index.ts'
import { loadConfig, normalizeEnv } from './configuration.ts'
import { getActiveDevices, loadDevice, type ZatcaDeviceRow } from './device-records.ts'
import { getEgsUnit, SOLUTION_NAME } from './egs-unit.ts'
import { type OnUnknownEInvoices, reconcileDevice } from './reconcile.ts'
import type { DeviceStateFiles, StoredState } from './state-files.ts'

/**
 * The library's client for each device: its secrets come from the state file, its counter and hash from the row.
 * A cached client holds only secrets that are in the file: a step that changes them works on a `draftOf` it.
 */
export class DeviceClients {
  readonly #db: Db
  readonly #files: DeviceStateFiles
  readonly #gateway: GatewayOptions | undefined
  readonly #onUnknownEInvoices: OnUnknownEInvoices | undefined
  readonly #cached = new Map<string, ZATCAClient>()
  /** Start-up couldn't compare these with their files. That happens at the first read, before they can sign. */
  readonly #unreconciled = new Set<string>()
  readonly #loggedAsUnreadable = new Set<string>()

  constructor(
    db: Db,
    files: DeviceStateFiles,
    gateway?: GatewayOptions,
    onUnknownEInvoices?: OnUnknownEInvoices,
  ) {
    this.#db = db
    this.#files = files
    this.#gateway = gateway
    this.#onUnknownEInvoices = onUnknownEInvoices
  }

  reconcileAll(): void {
    for (const device of getActiveDevices(this.#db)) {
      this.#unreconciled.add(device.id)
      attempt('zatca-chain-reconcile', () => this.#read(device))
    }
  }

  /** Without a readable file the client has no credentials, and the next call looks again. */
  restore(device: ZatcaDeviceRow): ZATCAClient {
    const client = this.#cached.get(device.id) ?? this.#build(device)
    this.followRow(device.id, client)
    return client
  }

  /** Why the device can't sign. */
  keyProblemOf(device: ZatcaDeviceRow): ZatcaKeyProblem | null {
    const stored = this.stateOf(device)
    switch (stored.kind) {
      case 'found':
        // every device gets its key when it is created
        return stored.state.egsState.privateKey ? null : 'lost'
      case 'missing':
      case 'damaged':
        return 'lost'
      default:
        return stored.kind
    }
  }

  setAside(deviceId: string): void {
    this.#cached.delete(deviceId)
    this.#files.setAside(deviceId)
  }

  holdsCertifiedDevice(): boolean {
    return this.#files.holdCertifiedDevice()
  }

  /** Needs no configuration, so it also answers for an unlinked device. */
  stateOf(device: ZatcaDeviceRow): StoredState {
    const cached = this.#cached.get(device.id)
    return cached ? { kind: 'found', state: cached.getState() } : this.#read(device)
  }

  create(env: ZATCAEnvironment, egsUnit: EGSUnitInfo, egsState?: EGSState): ZATCAClient {
    const gateway = this.#gateway
    return new ZATCAClient({ env, egsUnit, gateway, state: { egsState }, solutionName: SOLUTION_NAME })
  }

  draftOf(device: ZatcaDeviceRow): ZATCAClient {
    const egs = this.restore(device).getEGS()
    return this.create(egs.getEnvironment(), egs.getUnitInfo(), egs.getState())
  }

  /** Writes the state file, and from then on this client is the device's. */
  persist(deviceId: string, client: ZATCAClient): void {
    this.followRow(deviceId, client)
    this.#files.saveEncryptedState(deviceId, client.getEGS().getEnvironment(), client.getState())
    this.#cached.set(deviceId, client)
  }

  followRow(deviceId: string, client: ZATCAClient): void {
    client.restoreState(chainOf(loadDevice(this.#db, deviceId)))
  }

  delete(deviceId: string): void {
    this.#cached.delete(deviceId)
    this.#files.deleteEncryptedState(deviceId)
  }

  #build(device: ZatcaDeviceRow): ZATCAClient {
    const environment = normalizeEnv(device.environment)
    const unit = getEgsUnit(this.#db, device, loadConfig(this.#db, environment))
    const stored = this.#read(device)
    if (stored.kind !== 'found') return this.create(environment, unit)
    const client = this.create(environment, unit, stored.state.egsState)
    this.#cached.set(device.id, client)
    return client
  }

  #read(device: ZatcaDeviceRow): StoredState {
    const { id, environment } = device
    const stored = this.#files.loadEncryptedState(id, environment)
    if ('reason' in stored && !this.#loggedAsUnreadable.has(id)) {
      this.#loggedAsUnreadable.add(id)
      recordDiagnostic('error', 'zatca', `device ${id}: its secure state cannot be read: ${stored.reason}`)
    }
    if (stored.kind === 'found' && this.#unreconciled.has(id)) {
      reconcileDevice(this.#db, device, stored.state, this.#onUnknownEInvoices)
      this.#unreconciled.delete(id)
      // a crash came between the commit and the file; left behind, the file couldn't repair a later restore
      if (stored.state.invoiceCounter < device.currentIcv)
        attempt('zatca-state', () =>
          this.#files.saveEncryptedState(id, environment, { ...stored.state, ...chainOf(device) }),
        )
    }
    return stored
  }
}

const chainOf = (device: ZatcaDeviceRow | undefined) => ({
  invoiceCounter: device?.currentIcv ?? 0,
  previousInvoiceHash: device?.lastPih || undefined,
})
