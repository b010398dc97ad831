/*
 * Checks which table code ends up in an order's tag after a suspended dine-in order is loaded into
 * the register. Each case writes to the shared register store, then runs the table choice and the
 * tag builder on what the store holds.
 */
import { expect, test } from 'vitest'
import type { RestaurantTableSummary } from '#contract/restaurant.ts'
import { registerStore } from '#renderer/sales/cart/register-store.ts'
import { orderTagOf } from './checkout-input.ts'
import { tablesToChoose } from './tables-to-choose.ts'

const table = (fields: Partial<RestaurantTableSummary>): RestaurantTableSummary => ({
  id: 'fourth',
  areaId: null,
  areaName: null,
  code: 'T4',
  name: null,
  seats: null,
  sortOrder: 0,
  isActive: true,
  occupied: false,
  ...fields,
})

const ticket = { id: 's1', saleType: 'cash', customer: null, discount: 0, notes: null, lines: [] } as const
const order = { label: 'T4', orderType: 'dine-in', tableId: 'fourth', tableCode: 'T4' } as const

// Without a list, the code saved with the order is used. With one, the list decides: a renamed
// table gives its new code, and an inactive one is not found, which leaves the order type alone.
test.each([
  ['has no list of tables yet', undefined, '[dine-in][T4]'],
  ['knows its table by a new code', [table({ code: 'Window' })], '[dine-in][Window]'],
  ['no longer offers its table', [table({ isActive: false })], '[dine-in]'],
])('the tag of an order at a register that %s', (_, listed, tag) => {
  registerStore.getState().loadSuspendedSale(ticket, order)
  const { orderType, ...cart } = registerStore.getState()
  const chosen = tablesToChoose(cart, listed).find(({ id }) => id === cart.tableId)
  expect(orderTagOf(orderType, chosen?.code)).toBe(tag)
})
