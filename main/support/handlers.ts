/*
 * Answers two requests: to export the support report, and to open one of the product's sites. The
 * caller passes a site's name, not an address, so only the addresses in `SITE_LINKS` can be
 * opened; a null name gives `ok: false`.
 */
import { SITE_LINKS } from '#common/deployment.ts'
import type { DesktopHost } from '#host/desktop-host.ts'
import { type Handler, handler, recordError } from '#main/runtime/index.ts'
import { exportReport, type SupportSources } from './export-report.ts'

export const supportHandlers = (sources: SupportSources): readonly Handler[] => [
  handler('support:export', 'none', () => exportReport(sources)),
  handler('app:open-site', 'none', async name => ({
    ok: name !== null && (await openSite(sources.host, SITE_LINKS[name])),
  })),
]

async function openSite(host: DesktopHost, address: string): Promise<boolean> {
  // An empty link counts as not opened, but isn't recorded as an error; a failed opening is.
  if (address === '') return false
  const opened = await host.openInBrowser(address)
  if (!opened) recordError('support:open-site', `The system did not open ${address}`)
  return opened
}
