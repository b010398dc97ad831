/*
 * Binds each restaurant channel to the permission it takes and to the service method that answers
 * it. Input and actor are passed on unchanged, so the rules on orders and tables belong in the
 * services.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { RestaurantServices } from './services.ts'

/** A saved table is answered as the list shows it, so it needs the read permission too. */
const SAVE_TABLE = ['sales.manage', 'sales.read'] as const

/**
 * Reading takes "sales.read", changing the floor "sales.manage", and writing an order
 * "sales.complete". The status callback is optional and runs only once the change has succeeded,
 * so a refused move is never passed on to it.
 */
export const restaurantHandlers = ({
  floor,
  orders,
  openOrders,
  onOrderStatus,
  earlierOrders,
}: RestaurantServices): readonly Handler[] => [
  handler('tables:list-areas', 'sales.read', () => floor.listAreas()),
  handler('tables:save-area', 'sales.manage', (input, actor) => floor.saveArea(input, actor)),
  handler('tables:list', 'sales.read', () => floor.listTables()),
  handler('tables:save-table', SAVE_TABLE, (input, actor) => floor.saveTable(input, actor)),

  handler('restaurant-orders:create', 'sales.complete', (input, actor) => orders.createOrder(input, actor)),
  handler('restaurant-orders:list-open', 'sales.read', () => openOrders.list()),
  handler('restaurant-orders:list-for-kitchen', 'sales.read', () => openOrders.listForKitchen()),
  handler('restaurant-orders:dismiss', 'sales.complete', (orderId, actor) =>
    orders.dismissOrder(orderId, actor),
  ),
  handler(
    'restaurant-orders:set-status',
    'sales.complete',
    (input, actor) => orders.setOrderStatus(input, actor),
    { afterSuccess: ({ orderId, status }) => onOrderStatus?.(orderId, status) },
  ),
  handler('restaurant-orders:link-sale', 'sales.complete', (input, actor) =>
    orders.linkOrderSale(input, actor),
  ),
  handler('restaurant-orders:put-away', 'sales.complete', (ids, actor) => earlierOrders.putAway(ids, actor)),
]
