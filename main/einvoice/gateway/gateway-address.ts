import { ZATCA_GATEWAY_URL } from '#common/deployment.ts'
import { isPrivate } from '#common/loopback.ts'
import type { ZATCAEnvironment } from '../environment.ts'
import { ConfigurationError } from '../errors.ts'
import { fail, type Result, succeed } from '../result.ts'

/** The path of each environment under the gateway's base address. */
const ZATCA_URLS: Readonly<Record<ZATCAEnvironment, string>> = {
  sandbox: '/e-invoicing/developer-portal',
  simulation: '/e-invoicing/simulation',
  production: '/e-invoicing/core',
}

/** The base address that the process was started with. */
export const configuredGatewayUrl = (): string => process.env.KOLVEN_ZATCA_URL?.trim() || ZATCA_GATEWAY_URL

/** Every call carries a certificate's secret, so nothing leaves this machine unencrypted. */
export function environmentAddress(
  baseUrl: string,
  env: ZATCAEnvironment,
): Result<string, ConfigurationError> {
  const refuse = (message: string) => fail(new ConfigurationError(message))
  if (!Object.hasOwn(ZATCA_URLS, env)) return refuse(`Unknown e-invoicing environment "${env}".`)
  if (!baseUrl) return refuse('The address of the e-invoicing gateway is not set (KOLVEN_ZATCA_URL).')
  const url = URL.parse(baseUrl)
  if (!url || !isPrivate(url))
    return refuse('The address of the e-invoicing gateway must use https (plain http only on the loopback).')
  if (url.href !== url.origin + url.pathname)
    return refuse('The address of the e-invoicing gateway must have no user, query or fragment.')
  return succeed(url.href.replace(/(?<!\/)\/+$/, '') + ZATCA_URLS[env])
}
