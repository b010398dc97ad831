import { safeAddress } from '../connection/addresses.ts'
import { siteRefusal } from './site-refusal.ts'
import type { SiteService } from './site-service.ts'
import type { SiteAccess, SitePage, SiteWindows } from './site-windows.ts'

/** Opens the public site in the system's browser, and its staff's pages in windows of ours, signed in. */
export async function openSite(
  kind: SitePage | 'site',
  service: SiteService,
  windows: SiteWindows,
  access: SiteAccess,
): Promise<{ readonly opened: true }> {
  const site = service.requireSite()
  const address = safeAddress(kind === 'site' ? site.siteUrl : site.adminUrl)
  if (!address) throw siteRefusal('NOT_CONNECTED')
  if (kind === 'site') await windows.openInBrowser(address)
  else await windows.show(kind, address, await service.adminSession(), access)
  return { opened: true }
}
