import { expect, test } from 'vitest'
import type { SaleStatus } from '#contract/sale-record.ts'
import { registerStore } from '#renderer/sales/cart/register-store.ts'
import type { SuspendedSale } from '#renderer/sales/cart/resumed-sale.ts'
import { useShellStore } from '#renderer/shell/shell-store.ts'
import { resumeSale } from './resume-sale.ts'

const saleOf = (name: string): SuspendedSale => ({
  id: name,
  saleType: 'cash',
  customer: null,
  discount: 0,
  notes: null,
  lines: [
    {
      productId: name,
      productSku: name,
      productName: name,
      quantity: 1,
      unitPrice: 10,
      discount: 0,
      taxRate: 15,
      taxCategory: 'S',
      taxExemptionCode: null,
      modifiers: [],
    },
  ],
})

interface Case {
  readonly inCart?: string
  readonly agrees?: boolean
  readonly status?: SaleStatus
  readonly hasLeft?: boolean
}

test.each<[string, Case, [route: string, inCart: string, message?: string]]>([
  ['an empty cart takes the sale', {}, ['register', 'cake']],
  ['a cart in progress is replaced on a yes', { inCart: 'tea', agrees: true }, ['register', 'cake']],
  ['and kept on a no', { inCart: 'tea' }, ['orders', 'tea']],
  ['and kept after leaving the page', { inCart: 'tea', agrees: true, hasLeft: true }, ['orders', 'tea']],
  [
    'a completed sale is refused',
    { inCart: 'tea', agrees: true, status: 'completed' },
    ['orders', 'tea', 'This order is already invoiced'],
  ],
  ['so is a cancelled one', { status: 'cancelled' }, ['orders', '', 'The sale of this order was cancelled']],
])('%s', async (_, { inCart, agrees = false, status = 'suspended', hasLeft }, [route, names, message]) => {
  const cart = registerStore.getState
  useShellStore.getState().setCurrentRouteId('orders')
  cart().clearCart()
  if (inCart) cart().loadSuspendedSale(saleOf(inCart))

  const refusal = await resumeSale({
    mayReplaceCart: async () => agrees,
    readSale: async () => ({ ...saleOf('cake'), status }),
    isPageOpen: () => !hasLeft,
  })
  expect(refusal?.en).toBe(message)
  expect(useShellStore.getState().currentRouteId).toBe(route)
  expect(String(cart().lines.map(({ name }) => name))).toBe(names)
})
