/*
 * Judges a channel by its name alone: may a browser call it, does it need a session, and which
 * permission goes with it. `isWebChannelAllowed` passes the public names first, then wants a known
 * or `zatca:` name in an open group that the desktop pattern doesn't match. The other two
 * functions don't repeat that check and answer for closed channels too.
 */
import { IPC_CHANNELS } from '#contract/channels.ts'
import type { PermissionKey } from '#contract/permissions.ts'

const known: ReadonlySet<string> = new Set(Object.values(IPC_CHANNELS))

/**
 * Consulted before the groups, so `diagnostics:report` is open although `diagnostics` isn't an
 * open group.
 */
const PUBLIC: ReadonlySet<string> = new Set([
  'auth:login',
  'auth:restore',
  'auth:me',
  'auth:logout',
  'auth:bootstrap:status',
  'app:version',
  'database:status',
  'diagnostics:report',
])

const OPEN_GROUPS: ReadonlySet<string> = new Set([
  'auth',
  'users',
  'roles',
  'permissions',
  'audit',
  'products',
  'categories',
  'brands',
  'units',
  'modifiers',
  'tables',
  'restaurant-orders',
  'sales',
  'customers',
  'stock',
  'inventory',
  'suppliers',
  'purchases',
  'returns',
  'cash',
  'shifts',
  'reports',
  'dashboard',
  'settings',
  'printing',
  'accounting',
  'zatca',
])

/** File dialogs, system printers and attachments mean nothing in a browser. */
const DESKTOP_ONLY =
  /bootstrap:create|reset-password|open-attachment|accounting:attach|export|import-template|list-printers|test-print|print-receipt|print-preview|print-invoice|:print$/

const ZATCA_READ: ReadonlySet<string> = new Set([
  'zatca:status',
  'zatca:invoices',
  'zatca:monitor',
  'zatca:monitor-detail',
  'zatca:queue',
  'zatca:alerts',
  'zatca:onboarding-log',
])

export const needsSession = (channel: string): boolean => !PUBLIC.has(channel)

/** May a browser call this channel at all? */
export function isWebChannelAllowed(channel: string): boolean {
  if (PUBLIC.has(channel) || channel === 'diagnostics:get') return true
  const [group = ''] = channel.split(':')
  return (
    (known.has(channel) || channel.startsWith('zatca:')) &&
    OPEN_GROUPS.has(group) &&
    !DESKTOP_ONLY.test(channel)
  )
}

/** The permission that the web server itself checks; the handlers check all others. */
export function permissionFor(channel: string): PermissionKey | undefined {
  if (channel === 'diagnostics:get') return 'settings.read'
  if (!channel.startsWith('zatca:')) return undefined
  // A `zatca:` name that isn't listed as a read falls to `zatca.manage`, so a new one starts with
  // that demand.
  return ZATCA_READ.has(channel) ? 'zatca.view' : 'zatca.manage'
}
