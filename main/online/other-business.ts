import { join } from 'node:path'
import { type BusinessTrack, otherTrack } from '#contract/business-track.ts'
import type { SecureStorage } from '#host/desktop-host.ts'
import { orderingFolder } from './connection/business-folder.ts'
import { STORE_FILE } from './connection/online-orders-store.ts'
import { decryptToken, isConnected, readStoredSettings } from './connection/stored-settings.ts'
import { ACCOUNT_FILE, PlatformAccountFile } from './site/platform-account-file.ts'

/**
 * The business of this device that isn't open, which has a connection of its own. Nothing touches that meanwhile, and
 * its orders wait on the platform.
 */
export class OtherBusiness {
  readonly #track: BusinessTrack
  readonly #folder: string
  readonly #ownFolder: string
  readonly #secureStorage: SecureStorage | undefined
  #settings: ReturnType<typeof readStoredSettings> | undefined

  constructor(userDataFolder: string, open: BusinessTrack, secureStorage?: SecureStorage) {
    this.#track = otherTrack(open)
    this.#folder = orderingFolder(userDataFolder, this.#track)
    this.#ownFolder = orderingFolder(userDataFolder, open)
    this.#secureStorage = secureStorage
  }

  /** The business, if it receives orders whenever it is open. */
  get ifReceiving(): BusinessTrack | undefined {
    return isConnected(this.#connection) ? this.#track : undefined
  }

  /**
   * It receives the orders of the open business's account, or those that this token gives. If both did, each would get
   * what is ordered while it is open.
   */
  receivesSameOrders(token?: string): boolean {
    if (!isConnected(this.#connection)) return false
    const code = accountCodeIn(this.#ownFolder)
    const hasSameAccount = code !== undefined && code === accountCodeIn(this.#folder)
    const hasSameToken = () => token === decryptToken(this.#connection, this.#secureStorage)
    return hasSameAccount || (token !== undefined && hasSameToken())
  }

  /** Read once: only this process could write it. */
  get #connection() {
    this.#settings ??= readStoredSettings(join(this.#folder, STORE_FILE))
    return this.#settings
  }
}

const accountCodeIn = (folder: string): string | undefined =>
  new PlatformAccountFile(join(folder, ACCOUNT_FILE)).read()?.code
