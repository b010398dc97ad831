import { ORDERING_PLATFORM_URL } from '#common/deployment.ts'
import { safeAddress } from '../connection/addresses.ts'

type Environment = Readonly<Record<string, string | undefined>>

/** The ordering platform's address; empty while none is set. */
export const findPlatformUrl = (environment: Environment = process.env): string =>
  safeAddress(environment.ORBIPOS_ORDERS_URL, environment) ??
  safeAddress(ORDERING_PLATFORM_URL, environment) ??
  ''

/** The platform gives each site a subdomain of its own domain, so a site elsewhere dates from before a move. */
export function isOnOldDomain(siteUrl: string, platformUrl: string): boolean {
  const site = URL.parse(siteUrl)?.hostname
  const platform = URL.parse(platformUrl)?.hostname.replace(/^orders\./, '')
  return Boolean(site && platform) && site !== platform && !site?.endsWith(`.${platform}`)
}
