import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { OnlineSite, PlatformAccount } from '#contract/online.ts'
import type { SecureStorage } from '#host/desktop-host.ts'
import { RequestRouter, registerHandlers } from '#main/runtime/index.ts'
import type { TestPlatform } from '#main/testing/platform/test-platform.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClient } from '#main/testing/test-client.ts'
import { keyring } from '#main/testing/test-keyring.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { OnlineOrdersStore, STORE_FILE } from '../connection/online-orders-store.ts'
import { siteHandlers } from './handlers.ts'
import { ACCOUNT_FILE } from './platform-account-file.ts'
import { createSiteServices } from './services.ts'
import type { SiteHost } from './site-windows.ts'
import { SITES_FILE } from './sites-file.ts'

interface Options extends SiteHost {
  /** Null: none has been entered. */
  readonly account?: PlatformAccount | null
  readonly platformUrl?: string
  readonly secureStorage?: SecureStorage
  /** What a file of the data folder holds at the start. */
  readonly files?: Readonly<Record<string, unknown>>
}

/** A shop with an account on the platform. */
export async function openTestSite(platform: TestPlatform, options: Options = {}) {
  const { account = { code: platform.newAccountCode(), customerId: 'customer-1' }, files = {} } = options
  const shop = await openTestShop()
  const dataFolder = temporaryFolder()
  const write = (name: string, content: unknown) =>
    writeFileSync(join(dataFolder, name), JSON.stringify(content))
  for (const [name, content] of Object.entries({ [ACCOUNT_FILE]: account, ...files })) write(name, content)

  const secureStorage = options.secureStorage ?? keyring
  const store = new OnlineOrdersStore(join(dataFolder, STORE_FILE), secureStorage)
  const connect = () => {
    const router = new RequestRouter()
    router.resolveActorsWith(() => shop.access.authorization.getAuthenticatedUser())
    const { db, jobs } = shop
    const parts = { platformUrl: platform.url, ...options, secureStorage, db, jobs, store, dataFolder }
    registerHandlers(router, siteHandlers(createSiteServices(parts)))
    return testClient(router).request
  }
  const sitesFile = join(dataFolder, SITES_FILE)
  return {
    ...shop,
    store,
    dataFolder,
    /** Requests about the site. */
    ask: connect(),
    /** The same after a restart of the application. */
    restart: connect,
    storedSites: (): OnlineSite[] =>
      existsSync(sitesFile) ? JSON.parse(readFileSync(sitesFile, 'utf8')) : [],
  }
}
