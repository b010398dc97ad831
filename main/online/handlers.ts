/*
 * Binds the request names of online orders to the services that answer them, each with the
 * permission the caller must have. No state is held here: the input goes on to a service, with the
 * signed-in actor where that service asks for one, and the result goes back.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { OnlineServices } from './services.ts'
import { siteHandlers } from './site/handlers.ts'
import { ordersStatusFor } from './status-for.ts'

/**
 * Changing or testing the connection takes `settings.manage`, and handling orders or their money
 * `sales.complete`. With `sales.read` alone one gets the status, which `ordersStatusFor` fits to
 * the actor.
 */
export const onlineHandlers = ({
  orders,
  settleChange,
  noteNoCashTaken,
  notePaidElsewhere,
  acceptCancellation,
  countPayment,
  site,
}: OnlineServices): readonly Handler[] => [
  handler('online-orders:status', 'sales.read', (_, actor) => ordersStatusFor(actor, orders.status())),
  handler('online-orders:save-settings', 'settings.manage', input => orders.saveSettings(input)),
  handler('online-orders:test', 'settings.manage', () => orders.testConnection()),
  handler('online-orders:sync-now', 'sales.complete', () => orders.syncNow()),
  handler('online-orders:list', 'sales.complete', () => orders.listOrders()),
  handler('online-orders:checkout', 'sales.complete', (id, actor) => orders.checkout(id, actor)),
  handler('online-orders:settle', 'sales.complete', (id, actor) => settleChange(id, actor)),
  handler('online-orders:no-cash-taken', 'sales.complete', (id, actor) => noteNoCashTaken(id, actor)),
  handler('online-orders:paid-elsewhere', 'sales.complete', (id, actor) => notePaidElsewhere(id, actor)),
  handler('online-orders:accept-cancellation', 'sales.complete', (id, actor) =>
    acceptCancellation(id, actor),
  ),
  handler('online-orders:count-payment', 'sales.complete', (input, actor) => countPayment(input, actor)),
  ...siteHandlers(site),
]
