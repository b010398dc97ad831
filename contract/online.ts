import { z } from 'zod'
import { recordIdSchema } from './building-blocks.ts'
import type { BusinessTrack } from './business-track.ts'
import { defineChannels, typed } from './channel.ts'
import type { OrderPayment, PlacedBefore, RestaurantOrderStatus, UnsettledChange } from './restaurant.ts'

/** A field that is left out keeps what is stored; null clears it. */
const onlineOrdersSettingsInputSchema = z.object({
  enabled: z.boolean().optional(),
  serverUrl: z.string().max(300).nullish(),
  token: z.string().max(300).nullish(),
})
export type OnlineOrdersSettingsInput = z.infer<typeof onlineOrdersSettingsInputSchema>

const countPaymentInputSchema = z.object({
  /** Of the kitchen order. */
  orderId: recordIdSchema,
  /** The method that was shown. */
  paidBy: z.string().max(120),
  /** "by hand": its sale was entered at the register. */
  countsAs: z.enum(['card', 'cash', 'by hand']),
})
export type CountPaymentInput = z.infer<typeof countPaymentInputSchema>

export const provisionSiteInputSchema = z.object({
  slug: z.string().trim().toLowerCase().min(3).max(40),
  name: z.string().trim().min(2).max(120),
})
export type ProvisionSiteInput = z.infer<typeof provisionSiteInputSchema>

/** The ordering platform's statuses of an order. */
export const ONLINE_STATUSES = ['received', 'preparing', 'ready', 'completed', 'cancelled'] as const
export type OnlineStatus = (typeof ONLINE_STATUSES)[number]

export type OnlineOrderItem = {
  /** Of a product of this shop, when the platform's menu came from it. */
  readonly productId: string | null
  readonly productName: string
  readonly quantity: number
  readonly unitPriceCents: number
  readonly lineTotalCents: number
  readonly manualAddition?: string
}

export type OnlineOrderNotes = {
  readonly customerNote: string | null
  readonly customerMessage: string | null
  readonly internalNote: string | null
}

/** One order of the ordering platform, with what became of it here. */
export type OnlineOrderMapping = {
  readonly onlineOrderId: string
  readonly kitchenOrderId: string
  readonly orderNumber: number | null
  readonly kind: 'dine-in' | 'drive-thru'
  readonly vehicleNumber: number | null
  readonly tableName: string | null
  readonly items: readonly OnlineOrderItem[]
  readonly totalCents: number
  readonly orderNotes?: OnlineOrderNotes
  /** "paid", "unpaid", or another value of the platform. */
  readonly paymentStatus: string
  /** As the platform names it; only in the records of polled orders. */
  readonly paymentMethod?: string
  /** What the platform last reported or accepted. */
  readonly onlineStatus: OnlineStatus
  readonly posStatus: RestaurantOrderStatus
  /** When the customer ordered, and whether it may have been made before it came; only in the records of polled orders. */
  readonly openedAt?: string | undefined
  readonly placedBefore?: PlacedBefore | null | undefined
  readonly receivedAt: string
  readonly updatedAt: string
  readonly saleId: string | null
  /** The sale is recorded and linked to the kitchen order. */
  readonly saleLinked: boolean
  /** Absent while the orders are polled. */
  readonly syncState?: InboxState
  /** Only in the list. */
  readonly payment?: OrderPayment
  /** What the customer has changed since its invoice, until somebody has dealt with it. */
  readonly unsettled?: UnsettledChange
}

/**
 * RECEIVED: nobody has claimed it here. CLAIMED: this device processes it. OBSERVER: another device does. LINKED: it
 * has a sale. REVIEW: the platform wants a person to look at it.
 */
export type InboxState = 'RECEIVED' | 'CLAIMED' | 'OBSERVER' | 'LINKED' | 'REVIEW'

/** How one exchange with the platform went. The message is a code, such as "SYNCED". */
export type PollResult = {
  readonly ok: boolean
  readonly created: number
  readonly updated: number
  readonly skipped: number
  readonly message: string
}

export type OnlineOrdersStatus = {
  /** Receiving is switched on. */
  readonly enabled?: boolean
  readonly serverUrl?: string | null
  readonly tokenSet?: boolean
  /** "…" and the last four characters of the token. */
  readonly tokenHint?: string | null
  readonly code?: string | null
  readonly active?: boolean
  /** The device's other business, if it receives orders too: they wait until it is open. */
  readonly waitingFor?: BusinessTrack | undefined
  /** How far the polling has come. */
  readonly cursor?: string | null
  /** Absent while the orders are polled. */
  readonly protocol?: string | null
  readonly connection?: string | null
  readonly lastPullAt?: string | null
  readonly lastPushAt?: string | null
  readonly lastError?: string | null
  readonly lastErrorAt?: string | null
  readonly pendingPushes?: number
  readonly failed?: number
  readonly pendingOrders?: number
  /** Up to 20 failed outgoing events, then the received orders that need a look. */
  readonly failures?: readonly SyncFailure[]
}
export type SyncFailure = {
  readonly orderId: string
  /** The number that people see, where it is known. */
  readonly orderNumber?: number
  readonly error: string
}

/** The shop's account on the ordering platform. */
export const platformAccountSchema = z.object({
  code: z.string().trim().min(1).max(128),
  /** The account owner's number. Only sites of the same owner can be moved to another code. */
  customerId: z.string().trim().max(128).nullable(),
})
export type PlatformAccount = z.infer<typeof platformAccountSchema>

/** A site on which customers order, made from this device. */
export type OnlineSite = {
  readonly id: string
  readonly slug: string
  readonly name: string
  readonly siteUrl: string
  readonly adminUrl: string
  /** Where its orders come from. */
  readonly serverUrl: string
  readonly adminUsername: string
  /** The account code that it belongs to. */
  readonly code: string
  readonly customerId: string | null
  readonly provisionedAt: string
  readonly syncedAt: string
  readonly menuSyncedAt: string | null
  readonly menuProducts: number | null
}

export type OnlineSiteStatus = {
  /** The site of the current account code. */
  readonly site: OnlineSite | null
  readonly sites: readonly OnlineSite[]
  /** Empty while no platform is set. */
  readonly platformUrl: string
  readonly account: PlatformAccount | null
  readonly waitingFor?: OnlineOrdersStatus['waitingFor']
}
export type SlugAnswer = {
  readonly slug: string
  readonly available: boolean
  readonly problem?: string | null
}
/** Shown once and never stored. */
export type SiteAdminLogin = { readonly username: string; readonly password: string }
export type MenuPublication = {
  readonly products: number
  readonly categories: number
  /** Photos that the platform refused. */
  readonly warnings: number
}
export type ProvisionedSite = {
  readonly site: OnlineSite
  readonly admin: SiteAdminLogin | null
  /** Null when the menu isn't published yet. */
  readonly menu: MenuPublication | null
}

export const onlineChannels = defineChannels({
  onlineOrdersStatus: {
    channel: 'online-orders:status',
    api: 'onlineOrders.status',
    does: 'reads',
    browsers: 'closed',
    isQuiet: true,
    result: typed<OnlineOrdersStatus>(),
  },
  onlineOrdersSaveSettings: {
    channel: 'online-orders:save-settings',
    api: 'onlineOrders.saveSettings',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    result: typed<OnlineOrdersStatus>(),
    permissionFirst: true,
    request: onlineOrdersSettingsInputSchema,
    requestCheckedBy: 'service',
  },
  onlineOrdersTest: {
    channel: 'online-orders:test',
    api: 'onlineOrders.test',
    does: 'reads',
    browsers: 'closed',
    result: typed<Pick<PollResult, 'ok' | 'message'>>(),
  },
  onlineOrdersSyncNow: {
    channel: 'online-orders:sync-now',
    api: 'onlineOrders.syncNow',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    result: typed<PollResult>(),
  },
  onlineOrdersList: {
    channel: 'online-orders:list',
    api: 'onlineOrders.list',
    does: 'reads',
    browsers: 'closed',
    result: typed<readonly OnlineOrderMapping[]>(),
  },
  onlineOrdersCheckout: {
    channel: 'online-orders:checkout',
    api: 'onlineOrders.checkout',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    result: typed<{ readonly saleId: string }>(),
    permissionFirst: true,
    request: z.string().min(1).max(128),
    requestCheckedBy: 'service',
  },
  onlineOrdersSettle: {
    channel: 'online-orders:settle',
    api: 'onlineOrders.settle',
    does: 'writes',
    browsers: 'closed',
    mayRepeat: true,
    leavesNothingToPost: true,
    request: recordIdSchema,
    answer: 'nothing',
  },
  onlineOrdersNoCashTaken: {
    channel: 'online-orders:no-cash-taken',
    api: 'onlineOrders.noCashTaken',
    does: 'writes',
    browsers: 'closed',
    mayRepeat: true,
    leavesNothingToPost: true,
    request: recordIdSchema,
    answer: 'nothing',
  },
  onlineOrdersPaidElsewhere: {
    channel: 'online-orders:paid-elsewhere',
    api: 'onlineOrders.paidElsewhere',
    does: 'writes',
    browsers: 'closed',
    mayRepeat: true,
    leavesNothingToPost: true,
    request: recordIdSchema,
    answer: 'nothing',
  },
  onlineOrdersAcceptCancellation: {
    channel: 'online-orders:accept-cancellation',
    api: 'onlineOrders.acceptCancellation',
    does: 'writes',
    browsers: 'closed',
    mayRepeat: true,
    leavesNothingToPost: true,
    request: recordIdSchema,
    answer: 'nothing',
  },
  onlineOrdersCountPayment: {
    channel: 'online-orders:count-payment',
    api: 'onlineOrders.countPayment',
    does: 'writes',
    browsers: 'closed',
    mayRepeat: true,
    leavesNothingToPost: true,
    request: countPaymentInputSchema,
    answer: 'nothing',
  },
  onlineSiteStatus: {
    channel: 'online-site:status',
    api: 'onlineSite.status',
    does: 'reads',
    browsers: 'closed',
    result: typed<OnlineSiteStatus>(),
  },
  onlineSiteCheckSlug: {
    channel: 'online-site:check-slug',
    api: 'onlineSite.checkSlug',
    does: 'reads',
    browsers: 'closed',
    result: typed<SlugAnswer>(),
    permissionFirst: true,
    request: z.object({ slug: z.string().max(60) }),
    args: ['slug'],
    requestCheckedBy: 'service',
  },
  onlineSiteProvision: {
    channel: 'online-site:provision',
    api: 'onlineSite.provision',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    result: typed<ProvisionedSite>(),
    permissionFirst: true,
    request: provisionSiteInputSchema,
    requestCheckedBy: 'service',
  },
  onlineSiteKeepSite: {
    channel: 'online-site:keep-site',
    api: 'onlineSite.keepSite',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    result: typed<ProvisionedSite>(),
    permissionFirst: true,
    request: z.object({ siteId: z.string().min(1).max(128) }),
    args: ['siteId'],
    requestCheckedBy: 'service',
  },
  onlineSiteResetAdmin: {
    channel: 'online-site:reset-admin',
    api: 'onlineSite.resetAdmin',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    result: typed<SiteAdminLogin>(),
  },
  onlineSiteReconnect: {
    channel: 'online-site:reconnect',
    api: 'onlineSite.reconnect',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    result: typed<OnlineSite>(),
  },
  onlineSiteOpen: {
    channel: 'online-site:open',
    api: 'onlineSite.open',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    result: typed<{ readonly opened: true }>(),
    request: z.object({ kind: z.enum(['voice', 'tables', 'admin', 'site']) }),
    args: ['kind'],
    requestCheckedBy: 'service',
  },
  onlineSiteSyncMenu: {
    channel: 'online-site:sync-menu',
    api: 'onlineSite.syncMenu',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    result: typed<MenuPublication>(),
  },
  onlineSiteSaveAccount: {
    channel: 'online-site:save-account',
    api: 'onlineSite.saveAccount',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    request: platformAccountSchema,
    result: typed<OnlineSiteStatus>(),
    permissionFirst: true,
    requestCheckedBy: 'service',
  },
})
