import { z } from 'zod'
import { defineChannels, typed } from './channel.ts'

/** A field that is left out keeps what is stored; null clears it. */
export const onlineOrdersSettingsInputSchema = z.object({
  enabled: z.boolean().optional(),
  serverUrl: z.string().max(300).nullish(),
  token: z.string().max(300).nullish(),
})
export type OnlineOrdersSettingsInput = z.infer<typeof onlineOrdersSettingsInputSchema>

export const provisionSiteInputSchema = z.object({
  slug: z.string().trim().toLowerCase().min(3).max(40),
  name: z.string().trim().min(2).max(120),
})
export type ProvisionSiteInput = z.infer<typeof provisionSiteInputSchema>

export type OnlineOrdersStatus = {
  readonly active?: boolean
  /** Absent while the orders are polled. */
  readonly protocol?: string | null
  readonly connection?: string | null
  readonly lastPullAt?: string | null
  readonly lastError?: string | null
  readonly pendingPushes?: number
  readonly failed?: number
  readonly pendingOrders?: number
  /** Up to 20 failed outgoing events, then the received orders that need a look. */
  readonly failures?: readonly SyncFailure[]
}
export type SyncFailure = { readonly orderId: string; readonly error: string }

export const onlineChannels = defineChannels({
  onlineOrdersStatus: {
    channel: 'online-orders:status',
    api: 'onlineOrders.status',
    result: typed<OnlineOrdersStatus>(),
  },
  onlineOrdersSaveSettings: {
    channel: 'online-orders:save-settings',
    api: 'onlineOrders.saveSettings',
    request: onlineOrdersSettingsInputSchema,
    requestCheckedBy: 'service',
  },
  onlineOrdersTest: { channel: 'online-orders:test', api: 'onlineOrders.test' },
  onlineOrdersSyncNow: { channel: 'online-orders:sync-now', api: 'onlineOrders.syncNow' },
  onlineOrdersList: { channel: 'online-orders:list', api: 'onlineOrders.list' },
  onlineOrdersCheckout: {
    channel: 'online-orders:checkout',
    api: 'onlineOrders.checkout',
    request: z.string().min(1).max(128),
    requestCheckedBy: 'service',
  },
  onlineSiteStatus: { channel: 'online-site:status', api: 'onlineSite.status' },
  onlineSiteCheckSlug: {
    channel: 'online-site:check-slug',
    api: 'onlineSite.checkSlug',
    request: z.object({ slug: z.string().max(60) }),
    args: ['slug'],
    requestCheckedBy: 'service',
  },
  onlineSiteProvision: {
    channel: 'online-site:provision',
    api: 'onlineSite.provision',
    request: provisionSiteInputSchema,
    requestCheckedBy: 'service',
  },
  onlineSiteKeepSite: {
    channel: 'online-site:keep-site',
    api: 'onlineSite.keepSite',
    request: z.object({ siteId: z.string().min(1).max(128) }),
    args: ['siteId'],
    requestCheckedBy: 'service',
  },
  onlineSiteResetAdmin: { channel: 'online-site:reset-admin', api: 'onlineSite.resetAdmin' },
  onlineSiteReconnect: { channel: 'online-site:reconnect', api: 'onlineSite.reconnect' },
  onlineSiteOpen: {
    channel: 'online-site:open',
    api: 'onlineSite.open',
    request: z.object({ kind: z.enum(['voice', 'tables', 'admin', 'site']) }),
    args: ['kind'],
    requestCheckedBy: 'service',
  },
  onlineSiteSyncMenu: { channel: 'online-site:sync-menu', api: 'onlineSite.syncMenu' },
})
