import { createHash } from 'node:crypto'
import { globSync, readFileSync, rmSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { z } from 'zod'
import { MasterKeyUnreadable, type SecureStorage } from '#host/desktop-host.ts'
import { fileRefusal } from '#main/documents/index.ts'
import { reasonOf, type ZATCAClientState } from '#main/einvoice/index.ts'
import {
  attempt,
  getMachineId,
  keepAside,
  protectText,
  replaceFile,
  type StateProtection,
  unprotectText,
} from '#main/runtime/index.ts'
import { ENVIRONMENTS, normalizeEnv } from './configuration.ts'

const text = z.string().optional()
const stateSchema = z.object({
  egsState: z.object({
    privateKey: text,
    publicKey: text,
    csr: text,
    complianceCertificate: text,
    complianceSecret: text,
    complianceRequestId: z.number().optional(),
    productionCertificate: text,
    productionSecret: text,
  }),
  previousInvoiceHash: text,
  invoiceCounter: z.int().min(0).default(0),
})

export type StoredState =
  | { readonly kind: 'found'; readonly state: ZATCAClientState }
  | { readonly kind: 'missing' }
  /** No waiting helps: every key of this user opens, and none fits, or there is something else in the file. */
  | { readonly kind: 'damaged'; readonly reason: string }
  /** It may be intact, but its master key doesn't open now. */
  | { readonly kind: 'locked'; readonly reason: string }
  /** It may be intact, but the disk doesn't give it or its key file now, or a keyring that was never used here. */
  | { readonly kind: 'unreadable'; readonly reason: string }

export const DEVICE_STATES_FOLDER = 'zatca'

/** One encrypted file for each device: the only place of its private key and its certificates' secrets. */
export class DeviceStateFiles {
  readonly #folder: string
  readonly #protection: StateProtection

  constructor(userDataFolder: string, secureStorage?: SecureStorage) {
    this.#folder = join(userDataFolder, DEVICE_STATES_FOLDER)
    this.#protection = { secureStorage, keyPath: join(this.#folder, '.fallback-key') }
  }

  /** Without an environment: the legacy name, which is only read. */
  getStateFilePath(deviceId: string, environment?: string): string {
    const name = deviceId.replace(/[^\w-]/g, '_')
    return join(
      this.#folder,
      environment === undefined ? `${name}.enc` : `${name}.${normalizeEnv(environment)}.enc`,
    )
  }

  saveEncryptedState(deviceId: string, environment: string, state: ZATCAClientState): void {
    try {
      const content = protectText(JSON.stringify(state), this.#protection)
      replaceFile(this.getStateFilePath(deviceId, environment), content)
    } catch (failure) {
      // the folder, because the key file in it can be what fails
      throw failure instanceof MasterKeyUnreadable ? failure : fileRefusal(this.#folder, failure)
    }
  }

  loadEncryptedState(deviceId: string, environment: string): StoredState {
    try {
      const file = this.#find(deviceId, environment)
      if (!file) return { kind: 'missing' }
      const json = unprotectText(readFileSync(file), this.#protection, [legacyKey()])
      if (json === undefined) return { kind: 'damaged', reason: 'no key of this user decrypts it' }
      const state = stateIn(json)
      return state ? { kind: 'found', state } : { kind: 'damaged', reason: 'its content is no state' }
    } catch (failure) {
      const trouble = attempt('zatca-state', () => this.#protection.secureStorage?.keyTrouble())
      return { kind: trouble ? 'locked' : 'unreadable', reason: reasonOf(failure) }
    }
  }

  /** Whether a device lies here that could issue, whatever the database knows of it. */
  holdCertifiedDevice(): boolean {
    const files = globSync('*.*.enc', { cwd: this.#folder })
    return files.some(name => {
      const [deviceId = '', environment = ''] = name.split('.')
      const stored = this.loadEncryptedState(deviceId, environment)
      return stored.kind === 'found' && stored.state.egsState.productionCertificate !== undefined
    })
  }

  #find(deviceId: string, environment: string): string | undefined {
    return [this.getStateFilePath(deviceId, environment), this.getStateFilePath(deviceId)].find(exists)
  }

  deleteEncryptedState(deviceId: string): void {
    // a crash during a write leaves the secrets under the temporary name too
    for (const file of this.#allPaths(deviceId))
      for (const path of [`${file}.tmp`, file]) rmSync(path, { force: true })
  }

  /** Keeps them under another name, where nothing reads or deletes them. */
  setAside(deviceId: string): void {
    for (const file of this.#allPaths(deviceId)) if (exists(file)) keepAside(file)
  }

  #allPaths(deviceId: string): string[] {
    return [undefined, ...ENVIRONMENTS].map(environment => this.getStateFilePath(deviceId, environment))
  }
}

// not existsSync: a folder that may not be read must not look like a missing file
const exists = (file: string): boolean => statSync(file, { throwIfNoEntry: false }) !== undefined

function stateIn(json: string): ZATCAClientState | undefined {
  try {
    return stateSchema.parse(JSON.parse(json))
  } catch {
    return undefined // the parser's message would quote the secrets
  }
}

/** Anyone can compute it, so it only reads old files and never writes one. */
const legacyKey = (): Buffer =>
  createHash('sha256').update(`zatca-fallback-${getMachineId()}-${process.platform}-${process.arch}`).digest()
