import type { OnlineSite, OnlineSiteStatus } from '#contract/online.ts'

export type SiteMode = 'site' | 'voice'

/** The one panel that the page shows. */
type SiteView =
  | { readonly name: 'site' | 'calls'; readonly site: OnlineSite }
  | { readonly name: 'create' | 'setup' | 'site-needed' | 'manager-needed' }

type Known = Pick<OnlineSiteStatus, 'site' | 'platformUrl' | 'account'>

export function viewOf({ site, platformUrl, account }: Known, mode: SiteMode, mayManage: boolean): SiteView {
  if (!site && mode === 'voice') return { name: 'site-needed' }
  if (!site && !mayManage) return { name: 'manager-needed' }
  if (!platformUrl || !account) return { name: 'setup' }
  if (!site) return { name: 'create' }
  return { name: mode === 'voice' ? 'calls' : 'site', site }
}

/** What follows a site's name in its address: the platform's domain, without the part that takes the orders. */
export const baseDomainOf = (platformUrl: string): string =>
  URL.canParse(platformUrl) ? new URL(platformUrl).hostname.replace(/^orders\./, '') : ''
