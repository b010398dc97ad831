/*
 * Turns environment variables into the address and time-out of the central server, and judges
 * whether that address may be used. Resolving only tidies the address and never refuses it; the
 * refusal is a separate step, `assertSecureBaseUrl`, which a caller runs on the resolved config.
 */
import { isIPv4 } from 'node:net'
import { CENTRAL_SERVER_URL } from '#common/deployment.ts'

type Environment = Readonly<Record<string, string | undefined>>

/** How to reach the operator's central server. */
export interface BackendConfig {
  /** Empty while there is no server. */
  readonly baseUrl: string
  readonly timeoutMs: number
}

const DEFAULT_TIMEOUT_MS = 8000

export function resolveBackendConfig(environment: Environment = process.env): BackendConfig {
  // Missing or wordy text parses to NaN, which fails the `> 0` test below just as "0" and "-5" do,
  // so all of them give the default.
  const timeoutMs = Number.parseInt(environment.ORBIPOS_API_TIMEOUT_MS ?? '', 10)
  return {
    baseUrl: normalizeApiBaseUrl(environment.ORBIPOS_API_URL ?? CENTRAL_SERVER_URL),
    timeoutMs: timeoutMs > 0 ? timeoutMs : DEFAULT_TIMEOUT_MS,
  }
}

const normalizeApiBaseUrl = (address: string | undefined): string =>
  withoutEndSlashes(withoutEndSlashes((address ?? '').trim()).replace(/\/api\/v1$/i, ''))

function withoutEndSlashes(text: string): string {
  let end = text.length
  while (text[end - 1] === '/') end--
  return text.slice(0, end)
}

/** Secure means HTTPS, or HTTP to this machine or the local network. */
export function isInsecureBaseUrl(address: string): boolean {
  // `URL.parse` gives null for text that is no URL, and the optional chaining then makes it
  // insecure instead of throwing.
  const url = URL.parse(address)
  if (url?.protocol === 'https:') return false
  return url?.protocol !== 'http:' || !isLocalHost(url.hostname)
}

function isLocalHost(host: string): boolean {
  // The prefixes are tested on real IPv4 addresses only; otherwise a name such as "10.evil.com"
  // would pass as local.
  if (isIPv4(host)) return /^(127|10|192\.168|172\.(1[6-9]|2\d|3[01]))\./.test(host)
  return host === 'localhost' || host === '[::1]' || /\.(test|example|localhost)$/.test(host)
}

export function assertSecureBaseUrl(config: BackendConfig, environment: Environment = process.env): void {
  if (config.baseUrl === '' || environment.ORBIPOS_ALLOW_HTTP === '1') return
  if (isInsecureBaseUrl(config.baseUrl))
    throw new Error(
      'INSECURE_BASE_URL: production requires HTTPS (or set ORBIPOS_ALLOW_HTTP=1 for isolated dev)',
    )
}
