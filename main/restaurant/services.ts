import type { RestaurantOrderStatus } from '#contract/restaurant.ts'
import type { Db } from '#main/runtime/index.ts'
import { EarlierOrders } from './earlier-orders.ts'
import { FloorService } from './floor-service.ts'
import type { OnlineOrderLookup } from './online-data.ts'
import { OpenOrders } from './open-orders.ts'
import { OrderService } from './order-service.ts'
import type { NoteHandOver } from './taken-cash.ts'

/** The calls upward, to online ordering. */
export interface RestaurantOptions {
  readonly onlineOrderLookup?: OnlineOrderLookup
  readonly noteHandOver?: NoteHandOver
  /** Hears of every status that staff set. It isn't waited for, and can't fail the request. */
  readonly onRestaurantOrderStatus?: (orderId: string, status: RestaurantOrderStatus) => unknown
}

export type RestaurantServices = ReturnType<typeof createRestaurantServices>

export const createRestaurantServices = (db: Db, options: RestaurantOptions) => ({
  floor: new FloorService(db),
  orders: new OrderService(db, options.noteHandOver),
  openOrders: new OpenOrders(db, options.onlineOrderLookup),
  onOrderStatus: options.onRestaurantOrderStatus,
  earlierOrders: new EarlierOrders(db),
})
