import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import type { OrderType, PlacedBefore, RestaurantOrderStatus } from '#contract/restaurant.ts'
import { createdAt, flag, recordKeys } from '#main/runtime/index.ts'

// Nothing here is ever deleted: areas and tables are switched off, and orders end.

export const restaurantAreas = sqliteTable('RestaurantArea', {
  ...recordKeys(),
  name: text().notNull(),
  nameAr: text(),
  sortOrder: integer().notNull().default(0),
  isActive: flag().notNull().default(true),
})

export const restaurantTables = sqliteTable('RestaurantTable', {
  ...recordKeys(),
  areaId: text(),
  code: text().notNull(),
  name: text(),
  seats: integer(),
  sortOrder: integer().notNull().default(0),
  isActive: flag().notNull().default(true),
})

/** An order for the kitchen. Its lines are those of its online order, or else of its sale. */
export const restaurantOrders = sqliteTable('RestaurantOrder', {
  ...recordKeys(),
  tableId: text(),
  orderType: text().$type<OrderType>().notNull(),
  status: text().$type<RestaurantOrderStatus>().notNull().default('pending'),
  label: text(),
  notes: text(),
  /** "system" where no person acted; null for an online order. */
  openedByUserId: text(),
  /** The sale that bills the order. A later link replaces it, and a cancelled ticket clears it. */
  saleId: text(),
  openedAt: createdAt(),
  /** When the kitchen began to prepare it. */
  firedAt: text(),
  readyAt: text(),
  /** When it was completed or cancelled. */
  completedAt: text(),
  /** The shift that has the cash, if it was paid at the hand-over; null where nobody can tell. */
  cashShiftId: text(),
  /** Of a cancelled order: when the customer had got it, before it came back for more. */
  servedAt: text(),
  /** When the cook took note that it was cancelled while it was being made. */
  dismissedAt: text(),
  /** Nobody can tell whether it was made: it was placed before this. Once it is "completed", staff have put it away. */
  placedBefore: text().$type<PlacedBefore>(),
})
