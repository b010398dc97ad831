import type { AuthenticatedUser } from '#contract/access.ts'
import type { OnlineOrdersStatus, OnlineSite, OnlineSiteStatus } from '#contract/online.ts'

// The platform acts on the account's code, so only those who may manage the connection get to see it.

type Asking = Pick<AuthenticatedUser, 'permissions'>

const mayManage = ({ permissions }: Asking): boolean => permissions.includes('settings.manage')

export const ordersStatusFor = (actor: Asking, status: OnlineOrdersStatus): OnlineOrdersStatus =>
  mayManage(actor) ? status : { ...status, code: null, tokenHint: null }

export function siteStatusFor(actor: Asking, status: OnlineSiteStatus): OnlineSiteStatus {
  if (mayManage(actor)) return status
  const hidden = { code: '', customerId: null }
  const withoutCode = (site: OnlineSite): OnlineSite => ({ ...site, ...hidden })
  return {
    ...status,
    account: status.account && hidden,
    site: status.site && withoutCode(status.site),
    sites: status.sites.map(withoutCode),
  }
}
