/*
 * Builds the online ordering part of the app around one database and one store, and returns the
 * functions that the rest of the program calls. Delivery and polling share that store, and the
 * orders service is given both. The site services use it too, and tell the orders service when the
 * connection changes. The remaining functions bind the database and the held sales, so that
 * callers pass little more than an id and the actor.
 */
import { join } from 'node:path'
import { TRUSTED_DELIVERY_DOMAIN } from '#common/deployment.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { CountPaymentInput } from '#contract/online.ts'
import type { DesktopHost, SecureStorage } from '#host/desktop-host.ts'
import { storedUserId } from '#main/access/index.ts'
import { DeviceKeyFile, getKeyFilePath } from '#main/remote/index.ts'
import type { NoteHandOver } from '#main/restaurant/index.ts'
import { type BackgroundJobs, type Db, recordDiagnostic } from '#main/runtime/index.ts'
import type { GetBusinessTrack, SalesServices } from '#main/sales/index.ts'
import { acceptCancellation } from './accept-cancellation.ts'
import { nameFailure } from './changes/name-failure.ts'
import { settleChange } from './changes/unsettled-changes.ts'
import { orderingFolder } from './connection/business-folder.ts'
import { OnlineOrdersStore, STORE_FILE } from './connection/online-orders-store.ts'
import { countPayment } from './count-payment.ts'
import { HybridOrderSync } from './delivery/hybrid-order-sync.ts'
import { noteNoCashTaken } from './hand-over/missing-cash.ts'
import { noteHandOver } from './hand-over/note-hand-over.ts'
import { OnlineOrdersService } from './online-orders-service.ts'
import { OtherBusiness } from './other-business.ts'
import { notePaidElsewhere } from './paid-elsewhere.ts'
import { OrderPolling } from './polling/order-polling.ts'
import { createSiteServices } from './site/services.ts'

/**
 * The host's functions are optional, so the services can also be built without a desktop around
 * them.
 */
export interface OnlineOptions extends Partial<Pick<DesktopHost, 'openWebWindow' | 'openInBrowser'>> {
  readonly userDataFolder?: string
  readonly secureStorage?: SecureStorage
  readonly getBusinessTrack?: GetBusinessTrack
}

export type OnlineServices = ReturnType<typeof createOnlineServices>

export function createOnlineServices(
  db: Db,
  { platform: sales }: Pick<SalesServices, 'platform'>,
  { jobs, ...options }: OnlineOptions & { readonly jobs: BackgroundJobs },
) {
  const { userDataFolder = '.data', secureStorage, getBusinessTrack } = options
  // Without a track there is no other business to look out for, and the orders service is given no
  // background jobs.
  const track = getBusinessTrack?.()
  const dataFolder = orderingFolder(userDataFolder, track)
  const store = new OnlineOrdersStore(join(dataFolder, STORE_FILE), secureStorage)
  const otherBusiness = track && new OtherBusiness(userDataFolder, track, secureStorage)
  // The key file is found from userDataFolder itself, not from the folder chosen for the track.
  const deviceKey = new DeviceKeyFile(getKeyFilePath(userDataFolder), secureStorage)
  const delivery = new HybridOrderSync({
    db,
    store,
    sales,
    // Loaded when it is asked for, not while the services are being built.
    deviceKey: () => deviceKey.loadDeviceKey(),
    trustedDeliveryDomain: TRUSTED_DELIVERY_DOMAIN,
    // The orders service is declared further down, so this must stay a function that runs later:
    // called during construction, it would throw a ReferenceError.
    onOrdersAvailable: () => orders.exchangeSoon(),
    log: message => recordDiagnostic('warn', 'hybrid-orders', message),
  })
  const polling = new OrderPolling({
    db,
    store,
    sales,
    log: (level, message) => recordDiagnostic(level, 'online-orders', message),
  })
  const orders = new OnlineOrdersService({
    store,
    delivery,
    polling,
    otherBusiness,
    nameFailure: failure => nameFailure(db, failure),
    ...(track && { jobs }),
  })
  // The spread passes on the secure storage and the window functions of the host; the named fields
  // after it win over any of the same name.
  const site = createSiteServices({
    ...options,
    db,
    jobs,
    store,
    otherBusiness,
    dataFolder,
    // A new site or a reconnect changes the store's settings, and the orders service learns of it
    // here.
    onConnected: () => orders.connectionChanged(),
  })
  return {
    orders,
    site,
    settleChange: (changeId: string, actor: AuthenticatedUser) => settleChange(db, changeId, actor),
    noteNoCashTaken: (changeId: string, actor: AuthenticatedUser) => noteNoCashTaken(db, changeId, actor),
    // The held sales are read at each call, so a sale put on hold after the start counts as well.
    notePaidElsewhere: (kitchenOrderId: string, actor: AuthenticatedUser) =>
      notePaidElsewhere(db, kitchenOrderId, { actor, heldIds: sales.holds.saleIds }),
    noteHandOver: ((tx, kitchenOrderId, actor) =>
      noteHandOver(tx, kitchenOrderId, storedUserId(actor), sales.holds.saleIds)) satisfies NoteHandOver,
    acceptCancellation: (kitchenOrderId: string, actor: AuthenticatedUser) =>
      acceptCancellation(db, kitchenOrderId, { actor, heldIds: sales.holds.saleIds }),
    countPayment(input: CountPaymentInput, actor: AuthenticatedUser): void {
      // Whether orders are polled is decided at the moment of counting, because delivery can
      // become active or stop while the app runs.
      countPayment(db, input, actor, { isPolled: !delivery.active })
      // Comes after the count, so a payment that is refused with an error asks for no exchange.
      orders.exchangeSoon()
    },
    findByKitchenOrder: (id: string) => store.findByKitchenOrder(id),
  }
}
