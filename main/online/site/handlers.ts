/*
 * Ties each request about the ordering site to the permission it needs and to the method of the
 * site service that answers it. Reading the status takes 'sales.read', changing anything takes
 * 'settings.manage', and opening a page depends on which page it is.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import { siteStatusFor } from '../status-for.ts'
import { openSite } from './open-site.ts'
import type { SiteServices } from './services.ts'

/** The staff's pages are signed in as the site's administrator. */
const NEEDED = {
  site: 'sales.read',
  tables: 'sales.read',
  voice: 'sales.complete',
  admin: 'settings.manage',
} as const

/**
 * For 'online-site:open' the permission is looked up by kind: 'voice' needs 'sales.complete',
 * 'admin' needs 'settings.manage'. The everywhere flag is true only for an actor who may manage
 * settings, so somebody with just 'sales.read' can open 'tables' but without it.
 */
export const siteHandlers = ({ site, windows }: SiteServices): readonly Handler[] => [
  handler('online-site:status', 'sales.read', (_, actor) => siteStatusFor(actor, site.status())),
  handler('online-site:save-account', 'settings.manage', account => site.saveAccount(account)),
  handler('online-site:check-slug', 'settings.manage', ({ slug }) => site.checkSlug(slug)),
  handler('online-site:provision', 'settings.manage', wanted => site.provision(wanted)),
  handler('online-site:keep-site', 'settings.manage', ({ siteId }) => site.keepSite(siteId)),
  handler('online-site:reset-admin', 'settings.manage', () => site.resetAdmin()),
  handler('online-site:reconnect', 'settings.manage', () => site.reconnect()),
  handler('online-site:sync-menu', 'settings.manage', () => site.syncMenu()),
  handler(
    'online-site:open',
    ({ kind }) => NEEDED[kind],
    ({ kind }, { permissions }) =>
      openSite(kind, site, windows, { everywhere: permissions.includes('settings.manage') }),
  ),
]
