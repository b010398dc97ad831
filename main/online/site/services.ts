/*
 * Puts together the services for the ordering site: the files with the account and the sites, the
 * platform client, the site service and the windows for its pages. Both files belong to the data
 * folder of the open business, so another folder has its own account and sites.
 */
import { join } from 'node:path'
import type { SecureStorage } from '#host/desktop-host.ts'
import { type BackgroundJobs, checkinDeviceUid, type Db } from '#main/runtime/index.ts'
import type { OnlineOrdersStore } from '../connection/online-orders-store.ts'
import type { OtherBusiness } from '../other-business.ts'
import { OrderingPlatform } from './ordering-platform.ts'
import { ACCOUNT_FILE, PlatformAccountFile } from './platform-account-file.ts'
import { findPlatformUrl } from './platform-address.ts'
import { SiteService } from './site-service.ts'
import { type SiteHost, SiteWindows } from './site-windows.ts'
import { SitesFile } from './sites-file.ts'

interface SiteOptions extends SiteHost {
  readonly db: Db
  readonly jobs: BackgroundJobs
  readonly store: OnlineOrdersStore
  readonly otherBusiness?: OtherBusiness | undefined
  /** Of the business that is open. */
  readonly dataFolder: string
  readonly secureStorage?: SecureStorage
  readonly platformUrl?: string
  /** The orders receiver has a new connection. */
  readonly onConnected?: () => void
}

export type SiteServices = ReturnType<typeof createSiteServices>

/**
 * The platform's address is looked up once, when the services are made, unless the caller gives
 * one.
 */
export function createSiteServices({ dataFolder, platformUrl = findPlatformUrl(), ...options }: SiteOptions) {
  const account = new PlatformAccountFile(join(dataFolder, ACCOUNT_FILE))
  const site = new SiteService({
    ...options,
    platform: new OrderingPlatform(platformUrl, checkinDeviceUid()),
    account,
    sites: new SitesFile(dataFolder),
  })
  // The code is read from the file at each call, so a newly saved account shows up at once; it is
  // undefined without an account.
  return { site, windows: new SiteWindows(options), accountCode: () => account.read()?.code }
}
