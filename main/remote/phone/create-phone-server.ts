/*
 * Puts together the server that phones connect to, from the shop's views, the pairing store in the
 * user data folder and two environment settings. It only constructs the server; starting it is
 * left to the caller.
 */
import { join } from 'node:path'
import type { DesktopHost, SecureStorage } from '#host/desktop-host.ts'
import type { BackgroundJobs } from '#main/runtime/index.ts'
import { PAIRING_FILE } from './pairing-file.ts'
import { PosSyncServer } from './pos-sync-server.ts'
import { PosSyncStore } from './pos-sync-store.ts'
import type { ShopViews } from './shop-views.ts'

const DEFAULT_PORT = 3311

interface PhoneServerOptions {
  readonly live: ShopViews
  /** What phones read while the demo is switched on. */
  readonly demo: ShopViews
  readonly jobs: BackgroundJobs
  readonly userDataFolder: string
  readonly secureStorage?: SecureStorage
  readonly openPort: DesktopHost['openPort']
  /**
   * Defaults to the process's own environment; a caller can pass another to choose the settings
   * without touching it.
   */
  readonly environment?: Readonly<Record<string, string | undefined>>
}

export const createPhoneServer = ({
  live,
  demo,
  jobs,
  userDataFolder,
  secureStorage,
  openPort,
  environment = process.env,
}: PhoneServerOptions): PosSyncServer =>
  new PosSyncServer({
    live,
    demo,
    jobs,
    store: new PosSyncStore(join(userDataFolder, PAIRING_FILE), secureStorage),
    port: portIn(environment.POS_SYNC_PORT),
    alwaysOn: environment.POS_SYNC_ENABLED === '1',
    openPort,
  })

/** Undefined for a setting that is no port. */
function portIn(setting: string | undefined): number | undefined {
  if (!setting) return DEFAULT_PORT
  // Number alone would also take "0x50" or "1e3". Anything but digits becomes 0, which the range
  // below turns into undefined, as it does 70000.
  const port = /^\d+$/.test(setting) ? Number(setting) : 0
  return port >= 1 && port <= 65_535 ? port : undefined
}
