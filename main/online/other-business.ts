import { join } from 'node:path'
import { type BusinessTrack, otherTrack } from '#contract/business-track.ts'
import type { SecureStorage } from '#host/desktop-host.ts'
import { orderingFolder } from './connection/business-folder.ts'
import { OnlineOrdersStore, STORE_FILE } from './connection/online-orders-store.ts'
import { ACCOUNT_FILE, PlatformAccountFile } from './site/platform-account-file.ts'

/**
 * The business of this device that isn't open, which has a connection of its own. Nothing touches that meanwhile, and
 * its orders wait on the platform.
 */
export class OtherBusiness {
  readonly #track: BusinessTrack
  readonly #openStore: () => OnlineOrdersStore
  readonly #account: PlatformAccountFile
  readonly #ownAccount: PlatformAccountFile
  #store: OnlineOrdersStore | undefined

  constructor(userDataFolder: string, open: BusinessTrack, secureStorage?: SecureStorage) {
    this.#track = otherTrack(open)
    const folder = orderingFolder(userDataFolder, this.#track)
    this.#openStore = () => new OnlineOrdersStore(join(folder, STORE_FILE), secureStorage)
    this.#account = new PlatformAccountFile(join(folder, ACCOUNT_FILE))
    this.#ownAccount = new PlatformAccountFile(join(orderingFolder(userDataFolder, open), ACCOUNT_FILE))
  }

  /** The business, if it receives orders whenever it is open. */
  get ifReceiving(): BusinessTrack | undefined {
    return this.#connection.isConnected ? this.#track : undefined
  }

  /**
   * It receives the orders of the open business's account, or those that this token gives. If both did, each would get
   * what is ordered while it is open.
   */
  receivesSameOrders(token?: string): boolean {
    if (!this.#connection.isConnected) return false
    const code = this.#ownAccount.read()?.code
    const hasSameAccount = code !== undefined && code === this.#account.read()?.code
    return hasSameAccount || (token !== undefined && token === this.#connection.token())
  }

  /** Read once: no other process writes it. */
  get #connection(): OnlineOrdersStore {
    this.#store ??= this.#openStore()
    return this.#store
  }
}
