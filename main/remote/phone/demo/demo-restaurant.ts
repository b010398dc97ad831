/*
 * Gives the café branch a fixed picture of its tables and orders, built anew at each call. The
 * counters are written by hand rather than counted from the tables, so a change to a table leaves
 * them as they are.
 */
import type { PosSyncRestaurant, PosSyncTable } from '../shop-views.ts'

/**
 * Declares the order total for the table rows below; a free table leaves it out.
 */
interface DemoTable extends PosSyncTable {
  readonly orderTotalCents?: number
}

export const demoRestaurant = (): PosSyncRestaurant => ({
  openTables: 9,
  occupiedTables: 6,
  pendingOrders: 3,
  preparingOrders: 5,
  readyOrders: 2,
  completedToday: 41,
  avgOrderCents: 7450,
  tables: demoTables(),
})

const demoTables = (): DemoTable[] => [
  {
    id: 'table-1',
    code: 'T1',
    areaName: 'Indoor',
    seats: 4,
    occupied: true,
    orderStatus: 'preparing',
    orderLabel: 'dine-in · 12 min',
    orderTotalCents: 6450,
  },
  {
    id: 'table-2',
    code: 'T2',
    areaName: 'Indoor',
    seats: 2,
    occupied: true,
    orderStatus: 'pending',
    orderLabel: 'dine-in · 4 min',
    orderTotalCents: 2950,
  },
  {
    id: 'table-3',
    code: 'T3',
    areaName: 'Outdoor',
    seats: 6,
    occupied: true,
    orderStatus: 'ready',
    orderLabel: 'dine-in · ready',
    orderTotalCents: 11_800,
  },
  { id: 'table-4', code: 'T4', areaName: 'Outdoor', seats: 4, occupied: false },
]
