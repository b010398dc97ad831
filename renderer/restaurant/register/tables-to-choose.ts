import type { RestaurantTableSummary } from '#contract/restaurant.ts'
import type { RegisterState } from '#renderer/sales/cart/register-store.ts'

type OrderTable = Pick<RestaurantTableSummary, 'id' | 'code' | 'name' | 'occupied'>

/** The active tables. As long as there is no list, the order's own is known from when it was chosen. */
export function tablesToChoose(
  { tableId, tableCode }: Pick<RegisterState, 'tableId' | 'tableCode'>,
  listed: readonly RestaurantTableSummary[] | undefined,
): readonly OrderTable[] {
  if (listed) return listed.filter(({ isActive }) => isActive)
  return tableId ? [{ id: tableId, code: tableCode, name: null, occupied: false }] : []
}
