import { AuthDomainError } from '#contract/domain-error.ts'
import type {
  MenuPublication,
  OnlineSite,
  OnlineSiteStatus,
  PlatformAccount,
  ProvisionedSite,
  ProvisionSiteInput,
  SiteAdminLogin,
  SlugAnswer,
} from '#contract/online.ts'
import type { SecureStorage } from '#host/desktop-host.ts'
import {
  type BackgroundJobs,
  type Db,
  isoNow,
  type Job,
  recordError,
  waitAtMost,
} from '#main/runtime/index.ts'
import { normalizeServerUrl } from '../connection/addresses.ts'
import type { OnlineOrdersStore } from '../connection/online-orders-store.ts'
import type { OtherBusiness } from '../other-business.ts'
import { publishMenu } from './menu/publish-menu.ts'
import type { AdminSession, OrderingPlatform } from './ordering-platform.ts'
import type { PlatformAccountFile } from './platform-account-file.ts'
import { isOnOldDomain } from './platform-address.ts'
import { isOwner, recordOf } from './site-record.ts'
import { siteRefusal } from './site-refusal.ts'
import { isSameSite, type SitesFile } from './sites-file.ts'

/** The start needs the processor for itself. */
const FIRST_SYNC_AFTER_MS = 1000
const MAX_WAIT_FOR_SYNC_MS = 5000

interface SiteParts {
  readonly db: Db
  readonly jobs: BackgroundJobs
  readonly platform: OrderingPlatform
  readonly account: PlatformAccountFile
  readonly sites: SitesFile
  /** The connection of the orders receiver. */
  readonly store: OnlineOrdersStore
  readonly otherBusiness?: OtherBusiness | undefined
  readonly secureStorage?: SecureStorage | undefined
  readonly onConnected?: (() => void) | undefined
}

/** The shop's ordering sites on the platform. */
export class SiteService {
  readonly #parts: SiteParts
  readonly #accountSync: Job
  #hasTriedToMove = false

  constructor(parts: SiteParts) {
    this.#parts = parts
    this.#accountSync = parts.jobs.add({
      scope: 'online-site:account',
      firstAfterMs: FIRST_SYNC_AFTER_MS,
      run: signal => this.#followAccount(signal),
    })
  }

  status(): OnlineSiteStatus {
    void this.#accountSync.runNow()
    return this.#status()
  }

  /** The latest site may follow the account to its new code, so the answer waits a little for it. */
  async saveAccount(account: PlatformAccount): Promise<OnlineSiteStatus> {
    this.#parts.account.save(account)
    const { site } = this.#status()
    // its owner wasn't known when it was made
    if (site && !site.customerId && account.customerId)
      this.#parts.sites.upsert({ ...site, customerId: account.customerId })
    await waitAtMost(MAX_WAIT_FOR_SYNC_MS, this.#accountSync.runNow())
    return this.#status()
  }

  async checkSlug(slug: string): Promise<SlugAnswer> {
    this.#requireAccount()
    return this.#parts.platform.checkSlug(slug.trim().toLowerCase())
  }

  /** Makes a site. Its menu can be published later if that fails now. */
  async provision({ slug, name }: ProvisionSiteInput): Promise<ProvisionedSite> {
    const { site, admin } = await this.#connect(this.#requireAccount(), { slug, name })
    const menu = await this.syncMenu().catch(failure => {
      if (!(failure instanceof AuthDomainError)) recordError('online-site:sync-menu', failure)
      return null
    })
    return { site, admin: admin ?? null, menu }
  }

  async reconnect(): Promise<OnlineSite> {
    return (await this.#connect(this.#requireAccount())).site
  }

  /** Binds another site of this device to the account's code. */
  async keepSite(siteId: string): Promise<ProvisionedSite> {
    const account = this.#requireAccount()
    const target = this.#parts.sites.list().find(({ id, slug }) => id === siteId || slug === siteId)
    if (!target) throw siteRefusal('NO_SITE')
    if (!isOwner(account, target)) throw siteRefusal('SITE_BELONGS_TO_ANOTHER_CUSTOMER')
    const { site } = await this.#connect(account, { site_id: target.id || target.slug })
    return { site, admin: null, menu: null }
  }

  async resetAdmin(): Promise<SiteAdminLogin> {
    return this.#parts.platform.resetAdmin(this.#requireAccount())
  }

  /** Null when the platform gives none: the site then asks for a sign-in itself. */
  async adminSession(): Promise<AdminSession | null> {
    try {
      return await this.#parts.platform.openAdminSession(this.#requireAccount())
    } catch (failure) {
      if (failure instanceof AuthDomainError) return null
      throw failure
    }
  }

  async syncMenu(): Promise<MenuPublication> {
    const { db, platform, sites } = this.#parts
    const site = this.requireSite()
    const addresses = new Set([normalizeServerUrl(site.serverUrl), platform.url])
    const servers = [...addresses].flatMap(address => address || [])
    const token = this.#tokenOf(site, servers)
    if (!token) throw siteRefusal('NOT_CONNECTED')
    const menu = await publishMenu(db, servers, token)
    // its record may have changed meanwhile
    const latest = sites.list().find(other => isSameSite(other, site)) ?? site
    sites.upsert({ ...latest, menuSyncedAt: isoNow(), menuProducts: menu.products })
    return menu
  }

  requireSite(): OnlineSite {
    const { site } = this.#status()
    if (!site) throw siteRefusal('NO_SITE')
    return site
  }

  #status(): OnlineSiteStatus {
    const account = this.#parts.account.read()
    const sites = this.#parts.sites.list()
    const site = (account && sites.find(({ code }) => code === account.code)) ?? null
    const waitingFor = this.#parts.otherBusiness?.ifReceiving
    return { site, sites, platformUrl: this.#parts.platform.url, account, waitingFor }
  }

  /** Nothing is sent without a platform and an account. */
  #requireAccount(): PlatformAccount {
    if (this.#parts.platform.url === '') throw siteRefusal('PLATFORM_NOT_SET')
    const account = this.#parts.account.read()
    if (!account) throw siteRefusal('ACCOUNT_CODE_MISSING')
    return account
  }

  /** Connects the orders receiver before it records the site: a site on the list always delivers its orders. */
  async #connect(account: PlatformAccount, wanted: object = {}, backgroundJob?: AbortSignal) {
    const { platform, secureStorage, sites, store, otherBusiness, onConnected } = this.#parts
    if (otherBusiness?.receivesSameOrders()) throw siteRefusal('RECEIVED_BY_OTHER_BUSINESS')
    // or a new site's only admin login would be lost with its token
    if (!secureStorage?.isAvailable()) throw siteRefusal('SECURE_STORAGE_UNAVAILABLE')
    const { admin, ...provisioning } = await platform.provision(account, wanted, backgroundJob)
    const { serverUrl, posToken: token } = provisioning
    // the background job leaves receiving off if somebody has switched it off
    const isSwitchedOff = backgroundJob !== undefined && store.settings.tokenSet && !store.settings.enabled
    await store.saveSettings({ enabled: !isSwitchedOff, serverUrl, token, code: account.code })
    const site = recordOf(provisioning, account, sites.list())
    sites.upsert(site)
    onConnected?.()
    return { site, admin }
  }

  /**
   * Binds the latest site to the account's code if that has changed, and asks for its new address once a run if the
   * platform has moved.
   */
  async #followAccount(signal: AbortSignal): Promise<void> {
    const [site] = this.#parts.sites.list()
    const account = this.#parts.account.read()
    if (!site || !account || !isOwner(account, site)) return
    const moves = !this.#hasTriedToMove && isOnOldDomain(site.siteUrl, this.#parts.platform.url)
    if (site.code === account.code && !moves) return
    this.#hasTriedToMove ||= moves
    try {
      await this.#connect(this.#requireAccount(), { site_id: site.id || site.slug }, signal)
    } catch (failure) {
      // the platform says no, or can't be reached
      if (!(failure instanceof AuthDomainError)) throw failure
    }
  }

  /** The receiver may have been connected by hand, or to another site: its token isn't for these servers then. */
  #tokenOf(site: OnlineSite, servers: readonly string[]): string | null {
    const { serverUrl, code } = this.#parts.store.settings
    const isOfSite =
      serverUrl !== null && servers.includes(serverUrl) && (code === null || code === site.code)
    return isOfSite ? this.#parts.store.token() : null
  }
}
