/*
 * Decides who owns a site and builds the record that is kept of it, from the platform's answer and
 * what was known before.
 */
import type { OnlineSite, PlatformAccount } from '#contract/online.ts'
import { isoNow } from '#main/runtime/index.ts'
import type { Provisioning } from './ordering-platform.ts'
import { isSameSite } from './sites-file.ts'

/**
 * Two unknown owners don't match: an account without a customer id owns no site.
 */
export const isOwner = ({ customerId }: PlatformAccount, site: OnlineSite): boolean =>
  customerId !== null && customerId === site.customerId

/** A site never passes to another owner: it keeps the account under which it is known. */
export function recordOf(
  { restaurant, siteUrl, adminUrl, serverUrl }: Omit<Provisioning, 'posToken'>,
  { code, customerId }: PlatformAccount,
  sites: readonly OnlineSite[],
): OnlineSite {
  const known = sites.find(site => isSameSite(site, restaurant))
  // Takes two known and different owners. If the record says A and the account B, both the code
  // and the customer id of A stay; a record without an owner takes over the account's.
  const isOfAnother = known?.customerId && customerId && known.customerId !== customerId
  const now = isoNow()
  return {
    ...restaurant,
    siteUrl,
    adminUrl,
    serverUrl,
    adminUsername: `${restaurant.slug}.admin`,
    code: isOfAnother ? known.code : code,
    customerId: known?.customerId ?? customerId,
    provisionedAt: known?.provisionedAt || now,
    syncedAt: now,
    menuSyncedAt: known?.menuSyncedAt ?? null,
    menuProducts: known?.menuProducts ?? null,
  }
}
