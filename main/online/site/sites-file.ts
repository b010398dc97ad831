import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { z } from 'zod'
import type { OnlineSite } from '#contract/online.ts'
import { replaceFile } from '#main/runtime/index.ts'

export const SITES_FILE = 'online-sites.json'
/** From when a device had one site. It is never written. */
export const SINGLE_SITE_FILE = 'online-site.json'

const text = z.string().catch('')
const optional = z.string().nullable().catch(null)
const storedSchema = z.object({
  /** Empty for a site that was made before the platform gave ids. */
  id: text,
  slug: z.string(),
  name: text,
  siteUrl: z.string(),
  adminUrl: text,
  serverUrl: text,
  adminUsername: text,
  code: text,
  customerId: optional,
  provisionedAt: text,
  syncedAt: text,
  menuSyncedAt: optional,
  menuProducts: z.int().nullable().catch(null),
}) satisfies z.ZodType<OnlineSite>

export const isSameSite = (one: OnlineSite, other: Pick<OnlineSite, 'id' | 'slug'>): boolean =>
  one.id && other.id ? one.id === other.id : one.slug === other.slug

/** The sites that were made from this device, the latest first. It is read afresh every time. */
export class SitesFile {
  readonly #folder: string

  constructor(folder: string) {
    this.#folder = folder
  }

  list(): OnlineSite[] {
    const sites = this.#read(SITES_FILE)
    return sites.length > 0 ? sites : this.#read(SINGLE_SITE_FILE)
  }

  /** Puts the site first, in the place of its earlier record. */
  upsert(site: OnlineSite): void {
    const others = this.list().filter(other => !isSameSite(other, site))
    replaceFile(join(this.#folder, SITES_FILE), JSON.stringify([site, ...others], null, 2))
  }

  #read(name: string): OnlineSite[] {
    try {
      const stored: unknown = JSON.parse(readFileSync(join(this.#folder, name), 'utf8'))
      const found = name === SINGLE_SITE_FILE ? [stored] : z.array(z.unknown()).parse(stored)
      return found.flatMap(site => storedSchema.safeParse(site).data ?? [])
    } catch {
      return []
    }
  }
}
