/*
 * Sends JSON requests to the gateway and turns every answer into a success or a failure that the
 * caller tests. post() and patch() both go through request(), which builds the headers, checks the
 * address, hands the HTTP work to exchange() and then sorts by status: 2xx carries the data, and
 * other statuses go to mapError(). The certificate and secret are the only state that changes
 * after construction, and a request reads them as it builds its headers. An authenticated request
 * therefore needs them beforehand, from the constructor or updateCredentials().
 */
import { toBase64 } from '../base64.ts'
import type { ZATCAEnvironment } from '../environment.ts'
import { APIError, ConfigurationError } from '../errors.ts'
import { type Failure, fail, type Result, resultOf, type Success } from '../result.ts'
import { exchange } from './exchange.ts'
import { configuredGatewayUrl, environmentAddress } from './gateway-address.ts'
import { errorListOf, errorText, fieldOf } from './records.ts'

/** How the gateway is reached. */
export interface GatewayOptions {
  /** The deployment's setting when absent. */
  readonly baseUrl?: string
  /** For a whole exchange, the reading of the answer included. */
  readonly timeoutMs?: number
}

export interface APIClientConfig extends GatewayOptions {
  readonly env: ZATCAEnvironment
  readonly language?: string
  /** The certificate's token, as the gateway issued it. */
  readonly certificate?: string
  readonly secret?: string
}

interface RequestOptions {
  readonly body?: unknown
  readonly headers?: Readonly<Record<string, string>>
  readonly authenticated?: boolean
}

export type GatewayFailure = APIError | ConfigurationError

/** The data is what the gateway sent, unchecked: `Answer` says what to expect, and it may be any JSON or text. */
export type TransportResult<Answer = unknown> =
  (Success<Answer> & { readonly status: number }) | Failure<GatewayFailure>

const FIXED_MESSAGES: Readonly<Record<number, string>> = {
  401: 'Authentication failed — invalid binarySecurityToken or secret',
  406: 'Not acceptable — check the Accept-Version header (must be V2)',
}

/** JSON over HTTPS to one environment of the tax authority's gateway. */
export class ZATCAAPIClient {
  readonly #address: Result<string, ConfigurationError>
  readonly #language: string
  readonly #timeoutMs: number
  #certificate: string | undefined
  #secret: string | undefined

  /**
   * The default address is read here, once, so a later change of the process's setting doesn't
   * reach a client that already exists.
   */
  constructor({
    env,
    baseUrl = configuredGatewayUrl(),
    language = 'en',
    timeoutMs = 30_000,
    certificate,
    secret,
  }: APIClientConfig) {
    // a bad address fails the calls and not the construction: a till signs without the gateway
    this.#address = environmentAddress(baseUrl, env)
    this.#language = language
    this.#timeoutMs = timeoutMs
    this.#certificate = certificate
    this.#secret = secret
  }

  updateCredentials(certificate: string, secret: string): void {
    this.#certificate = certificate
    this.#secret = secret
  }

  hasCredentials(): boolean {
    // An empty string counts as absent, so half a pair is never sent.
    return Boolean(this.#certificate && this.#secret)
  }

  /**
   * Throws when credentials are needed and missing. request() turns that into a failure, but a
   * direct caller has to catch it.
   */
  getHeaders(authenticated: boolean): Record<string, string> {
    if (authenticated && !this.hasCredentials())
      throw new ConfigurationError(
        'Certificate and secret are required for authenticated requests. Complete onboarding first or call updateCredentials().',
      )
    return {
      'Accept-Version': 'V2',
      'Accept-Language': this.#language,
      'Content-Type': 'application/json',
      Accept: 'application/json',
      ...(authenticated && { Authorization: `Basic ${toBase64(`${this.#certificate}:${this.#secret}`)}` }),
    }
  }

  async request<Answer = unknown>(
    method: string,
    endpoint: string,
    { body, headers, authenticated = true }: RequestOptions = {},
  ): Promise<TransportResult<Answer>> {
    const standard = resultOf(
      () => this.getHeaders(authenticated),
      reason => new ConfigurationError(reason),
    )
    if (!standard.success) return standard
    // Tested after the headers, so with both problems the caller hears of the missing credentials
    // first.
    if (!this.#address.success) return this.#address
    // The address ends without a slash, so the endpoint must begin with one: "/compliance" in the
    // sandbox gives ".../e-invoicing/developer-portal/compliance".
    const url = this.#address.data + endpoint
    // The caller's headers are spread last, so one with the same spelling replaces the standard
    // header.
    const answer = await exchange({
      method,
      url,
      headers: { ...standard.data, ...headers },
      body,
      timeoutMs: this.#timeoutMs,
    })
    if (!answer.success) return answer
    const { status, body: data } = answer.data
    return status >= 200 && status < 300
      ? { success: true, data: data as Answer, status }
      : fail(this.mapError(status, data))
  }

  post<Answer = unknown>(
    endpoint: string,
    body: unknown,
    options?: RequestOptions,
  ): Promise<TransportResult<Answer>> {
    // The body argument comes after the options, so it wins over a body inside them.
    return this.request('POST', endpoint, { ...options, body })
  }

  patch<Answer = unknown>(
    endpoint: string,
    body: unknown,
    options?: RequestOptions,
  ): Promise<TransportResult<Answer>> {
    return this.request('PATCH', endpoint, { ...options, body })
  }

  mapError(status: number, body: unknown): APIError {
    const fixed = FIXED_MESSAGES[status]
    if (fixed) return new APIError(fixed, status, body)
    // An `errorMessages` list that is present but empty still counts as found, and `errors` is
    // then not looked at.
    const errors =
      errorListOf(fieldOf(body, 'validationResults'), 'errorMessages') ?? errorListOf(body, 'errors') ?? []
    // An entry with neither code nor text yields an empty string, which would leave a stray "; "
    // in the message.
    const listed = errors.map(errorText).filter(Boolean).join('; ')
    return new APIError(listed || `ZATCA API request failed with status ${status}`, status, body, errors)
  }
}
