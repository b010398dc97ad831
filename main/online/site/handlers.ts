import { type Handler, handler } from '#main/runtime/index.ts'
import { openSite } from './open-site.ts'
import type { SiteServices } from './services.ts'
import { statusFor } from './status-for.ts'

export const siteHandlers = ({ site, windows }: SiteServices): readonly Handler[] => [
  handler('online-site:status', 'sales.read', (_, actor) => statusFor(actor, site.status())),
  handler('online-site:save-account', 'settings.manage', account => site.saveAccount(account)),
  handler('online-site:check-slug', 'settings.manage', ({ slug }) => site.checkSlug(slug)),
  handler('online-site:provision', 'settings.manage', wanted => site.provision(wanted)),
  handler('online-site:keep-site', 'settings.manage', ({ siteId }) => site.keepSite(siteId)),
  handler('online-site:reset-admin', 'settings.manage', () => site.resetAdmin()),
  handler('online-site:reconnect', 'settings.manage', () => site.reconnect()),
  handler('online-site:sync-menu', 'settings.manage', () => site.syncMenu()),
  handler(
    'online-site:open',
    ({ kind }) => (kind === 'voice' ? 'sales.complete' : 'sales.read'),
    ({ kind }) => openSite(kind, site, windows),
  ),
]
