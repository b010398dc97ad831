/*
 * Keeps the ordering sites and answers the calls that create, bind, reconnect and administer them.
 * An account code must be handed out first, as provisioning looks up the customer by it.
 * Connecting a site gives out the token that publishing a menu needs, and an admin session gives
 * out the one for the staff page. Both token maps point to the site objects themselves, so sites
 * are changed in place and a token keeps finding the current data.
 */
import { randomUUID } from 'node:crypto'
import type { Answer } from '../loopback/answer.ts'
import type { Fields } from './order-book.ts'
import { answered, check, isText, type PlatformCall, refused } from './platform-call.ts'
import { newSecret } from './secrets.ts'
import { SiteMenu } from './site-menu.ts'

const RESERVED: readonly unknown[] = ['admin', 'api', 'orders', 'www']

export interface PlatformSite {
  readonly id: string
  slug: string
  name: string
  /** The account that it belongs to now. */
  code: string | undefined
  readonly customerId: string
  deviceUid: string
  admin: { readonly username: string; readonly password: string }
  /** The last one that was given out; the earlier ones stay good. */
  posToken: string
  readonly menu: SiteMenu
}

/**
 * Whoever makes a provisioning call. The code is certain here, while a site can lose its own when
 * its account moves to another site.
 */
type Owner = Pick<PlatformSite, 'customerId' | 'deviceUid'> & { readonly code: string }

/** Makes the ordering sites, and binds them to accounts and devices. */
export class SiteDesk {
  readonly sites: PlatformSite[] = []
  /**
   * Asked at the time of an answer, so the address needn't be known when the desk is made.
   */
  readonly #url: () => string
  /** The owner of each account code. */
  readonly #accounts = new Map<unknown, string>()
  readonly #byPosToken = new Map<unknown, PlatformSite>()
  readonly #byStaffToken = new Map<unknown, PlatformSite>()

  constructor(url: () => string) {
    this.#url = url
  }

  /**
   * One customer can get several codes, and a site can move between them.
   */
  newAccountCode(customerId: string): string {
    const code = `account-${this.#accounts.size + 1}`
    this.#accounts.set(code, customerId)
    return code
  }

  isPosToken(token: unknown): boolean {
    return this.#byPosToken.has(token)
  }

  answer({ name, body }: PlatformCall): Answer {
    // Answered before the account is looked up, so a slug can be checked without one.
    if (name === 'POST /provision/check-slug') {
      const problem = this.#problemOf(body.slug) ?? null
      return answered({ slug: body.slug, available: !problem, problem })
    }
    const { code, device_uid: deviceUid } = body
    const customerId = this.#accounts.get(code)
    check(customerId !== undefined && isText(code), 'UNKNOWN_ACCOUNT', 403)
    check(isText(deviceUid), 'DEVICE_REQUIRED')
    const owner = { code, customerId, deviceUid }
    switch (name) {
      case 'POST /provision':
        // The body chooses the action: a slug creates or renames, a site id binds, and neither
        // reconnects the account's present site. With both, the slug wins.
        if (body.slug !== undefined) return this.#create(body, owner)
        if (body.site_id !== undefined) return this.#bind(body.site_id, owner)
        return this.#connect(this.#ownSite(code, deviceUid))
      case 'POST /provision/reset-admin': {
        const site = this.#ownSite(code, deviceUid)
        // Replaces the password, while staff tokens already given out keep working.
        site.admin = newAdmin(site.slug)
        return answered({ admin: site.admin })
      }
      case 'POST /provision/admin-session':
        return this.#signIn(this.#ownSite(code, deviceUid))
      default:
        throw refused(404, 'NOT_FOUND')
    }
  }

  publish({ header, body }: PlatformCall): Answer {
    const site = this.#byPosToken.get(header('x-pos-token'))
    check(site !== undefined, 'POS_TOKEN_REJECTED', 401)
    return answered({ image_warnings: site.menu.take(body) })
  }

  /** Whoever is signed in on the site's pages. */
  staff({ header }: PlatformCall): Answer {
    const site = this.#byStaffToken.get(header('authorization')?.replace(/^Bearer /, ''))
    check(site !== undefined, 'SIGN_IN_REQUIRED', 401)
    return answered(staffOf(site))
  }

  #problemOf(slug: unknown, own?: PlatformSite): string | undefined {
    // One character, 1 to 38 in the middle and one at the end make 3 to 40 in all, with no hyphen
    // at either end.
    if (!isText(slug) || !/^[a-z\d](?:[a-z\d-]{1,38})[a-z\d]$/.test(slug)) return 'SLUG_FORMAT'
    if (RESERVED.includes(slug)) return 'SLUG_RESERVED'
    // The account's own site is passed over, so it can keep its slug when it is created again.
    return this.sites.some(site => site !== own && site.slug === slug) ? 'SLUG_TAKEN' : undefined
  }

  /** An account has one site: asked again, as after a lost answer, it gets the same one. */
  #create({ slug, name }: Fields, owner: Owner): Answer {
    const own = this.sites.find(({ code }) => code === owner.code)
    const problem = this.#problemOf(slug, own)
    check(!problem, problem ?? '', 409)
    check(isText(name), 'NAME_REQUIRED')
    const named = { slug: String(slug), name, admin: newAdmin(String(slug)) }
    // The existing site keeps its id, menu and device, but gets a new admin password.
    if (own) return this.#connect(Object.assign(own, named), named.admin)
    const site = { id: randomUUID(), ...named, ...owner, posToken: '', menu: new SiteMenu() }
    this.sites.push(site)
    return this.#connect(site, named.admin)
  }

  /**
   * Moves a site to another account or device of the same customer; it can be named by id or slug.
   */
  #bind(id: unknown, { code, customerId, deviceUid }: Owner): Answer {
    const site = this.sites.find(site => site.id === id || site.slug === id)
    check(site !== undefined, 'NO_SITE', 404)
    check(site.customerId === customerId, 'NOT_OWNER', 403)
    // Frees the account's former site, because the lookup by code takes the first match and must
    // find just one. It comes after the checks, so a refused call changes nothing.
    for (const other of this.sites) if (other.code === code) other.code = undefined
    return this.#connect(Object.assign(site, { code, deviceUid }))
  }

  /**
   * The device must match as well: once a site is bound to a new device, the former one is
   * refused.
   */
  #ownSite(code: string, deviceUid: string): PlatformSite {
    const site = this.sites.find(site => site.code === code)
    check(site !== undefined, 'NO_SITE', 404)
    check(site.deviceUid === deviceUid, 'NOT_OWNER', 403)
    return site
  }

  /**
   * Gives out a fresh token at each call. The admin is passed in by creation alone, so binding and
   * reconnecting don't show the password.
   */
  #connect(site: PlatformSite, admin?: PlatformSite['admin']): Answer {
    const { id, slug, name } = site
    const url = this.#url()
    site.posToken = newSecret()
    this.#byPosToken.set(site.posToken, site)
    return answered({
      restaurant: { id, slug, name },
      siteUrl: `${url}/sites/${slug}`,
      adminUrl: `${url}/admin`,
      serverUrl: url,
      posToken: site.posToken,
      admin,
    })
  }

  #signIn(site: PlatformSite): Answer {
    const token = newSecret()
    this.#byStaffToken.set(token, site)
    return answered({ token, user: staffOf(site) })
  }
}

/**
 * The username is taken from the slug at this moment, so renaming a site has to make a new admin.
 */
const newAdmin = (slug: string) => ({ username: `${slug}.admin`, password: newSecret() })

/** With a name that would end a careless script. */
const staffOf = ({ admin: { username }, name }: PlatformSite) => ({
  username,
  name: `${name}</script>\u2028'"`,
})
