import type { AuthenticatedUser } from '#contract/access.ts'
import type { OnlineSite, OnlineSiteStatus } from '#contract/online.ts'

/** The platform acts on the account's code, so only those who may manage the site get to see it. */
export function statusFor(
  { permissions }: Pick<AuthenticatedUser, 'permissions'>,
  status: OnlineSiteStatus,
): OnlineSiteStatus {
  if (permissions.includes('settings.manage')) return status
  const hidden = { code: '', customerId: null }
  const withoutCode = (site: OnlineSite): OnlineSite => ({ ...site, ...hidden })
  return {
    ...status,
    account: status.account && hidden,
    site: status.site && withoutCode(status.site),
    sites: status.sites.map(withoutCode),
  }
}
