/*
 * Talks to the ordering platform about the sites of this device: checking a slug, making or
 * rebinding a site, and signing in to or resetting its admin account. Each request is a POST
 * through one private method, which checks the answer against a schema before anything is
 * returned. Whatever goes wrong on the way, be it no connection, a refusal or an answer in the
 * wrong shape, reaches the caller as a site refusal with a code.
 */
import { z } from 'zod'
import type { PlatformAccount } from '#contract/online.ts'
import { exchange } from '#main/runtime/index.ts'
import { normalizeServerUrl, safeAddress } from '../connection/addresses.ts'
import { refusalIn, siteRefusal } from './site-refusal.ts'

const TIMEOUT_MS = 20_000
const MAX_ANSWER_LENGTH = 100_000

const given = z.string().min(1)
/**
 * An address that safeAddress doesn't accept is no string afterwards, so the pipe makes the whole
 * answer invalid.
 */
const webAddress = z
  .string()
  .transform(text => safeAddress(text))
  .pipe(z.string())
const serverAddress = z
  .string()
  .transform(text => normalizeServerUrl(text))
  .pipe(z.string())
const adminLoginSchema = z.object({ username: given, password: given })

const slugAnswerSchema = z.object({
  slug: z.string(),
  available: z.boolean(),
  /** A code. */
  problem: z.string().nullish(),
})
const provisioningSchema = z.object({
  restaurant: z.object({ id: given, slug: given, name: z.string() }),
  siteUrl: webAddress,
  adminUrl: webAddress,
  serverUrl: serverAddress,
  posToken: given,
  /** Given once, when the site is made. */
  admin: adminLoginSchema.nullish(),
})
export type Provisioning = z.infer<typeof provisioningSchema>

/**
 * The user is a loose object, because its unknown fields must survive: the sign-in script stores
 * it whole for the site's pages.
 */
const adminSessionSchema = z.object({ token: given, user: z.looseObject({}) })
export type AdminSession = z.infer<typeof adminSessionSchema>

/** What a provisioning request wants: a new site, an earlier one, or, if it is empty, the account's own again. */
type Wanted = { readonly slug: string; readonly name: string } | { readonly site_id: string } | object

/** The requests about this device's ordering sites. */
export class OrderingPlatform {
  /**
   * Empty while no platform is set. This class doesn't check that; SiteService does before it
   * calls.
   */
  readonly url: string
  readonly #deviceUid: string

  constructor(url: string, deviceUid: string) {
    this.url = url
    this.#deviceUid = deviceUid
  }

  checkSlug(slug: string) {
    return this.#post('/api/provision/check-slug', { slug }, slugAnswerSchema)
  }

  provision({ code }: PlatformAccount, wanted: Wanted, signal?: AbortSignal): Promise<Provisioning> {
    // The device's id comes after the spread, so nothing in wanted can replace it. An empty wanted
    // leaves just the code and the device.
    const body = { code, ...wanted, device_uid: this.#deviceUid }
    return this.#post('/api/provision', body, provisioningSchema, signal)
  }

  /** Signs in to the site's admin account. */
  openAdminSession({ code }: PlatformAccount): Promise<AdminSession> {
    const body = { code, device_uid: this.#deviceUid }
    return this.#post('/api/provision/admin-session', body, adminSessionSchema)
  }

  async resetAdmin({ code }: PlatformAccount) {
    const body = { code, device_uid: this.#deviceUid }
    const answer = z.object({ admin: adminLoginSchema })
    return (await this.#post('/api/provision/reset-admin', body, answer)).admin
  }

  async #post<Schema extends z.ZodType>(
    path: string,
    body: object,
    schema: Schema,
    signal?: AbortSignal,
  ): Promise<z.infer<Schema>> {
    const answer = await exchange(this.url + path, {
      method: 'POST',
      body,
      timeoutMs: TIMEOUT_MS,
      longestAnswer: MAX_ANSWER_LENGTH,
      signal,
    }).catch(() => {
      // Callers can tell this from a programming error, because a refusal is an AuthDomainError:
      // the background sync, for one, lets it pass and throws anything else.
      throw siteRefusal('PLATFORM_UNREACHABLE')
    })
    // Checked before the schema, so that the platform's own error code isn't hidden behind
    // PLATFORM_ANSWER_INVALID.
    if (!answer.ok) throw refusalIn(answer)
    const { success, data } = schema.safeParse(answer.json)
    if (!success) throw siteRefusal('PLATFORM_ANSWER_INVALID')
    return data
  }
}
