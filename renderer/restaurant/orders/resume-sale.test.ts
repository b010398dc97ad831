/*
 * Runs `resumeSale` against the real register and shell stores, with only its callbacks faked, and
 * checks three results: the refusal, the page shown and the names in the cart. The first table
 * covers what may stop a resume, the second when the cashier is asked about the cart. Both stores
 * outlive a test, so each case sets the route and the cart before it starts.
 */
import { expect, test, vi } from 'vitest'
import type { SaleStatus } from '#contract/sale-record.ts'
import { registerStore } from '#renderer/sales/cart/register-store.ts'
import type { SuspendedSale } from '#renderer/sales/cart/resumed-sale.ts'
import { useShellStore } from '#renderer/shell/shell-store.ts'
import { resumeSale } from './resume-sale.ts'

/**
 * One name serves as sale id, product id and line name, so the cart's line names tell which sale
 * it holds.
 */
const saleOf = (name: string): SuspendedSale => ({
  id: name,
  saleType: 'cash',
  customer: null,
  discount: 0,
  notes: null,
  lines: [
    {
      id: name,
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

/**
 * Only `saleId` varies: it decides whether the order counts as the one already in the cart.
 */
const orderOf = (saleId: string) => ({
  id: 'order',
  saleId,
  label: 'سيارة 4',
  tableCode: null,
  tableId: null,
  orderType: 'takeaway' as const,
})

/**
 * What is left out means an empty cart, a cashier who says no, a suspended sale and a page still
 * open.
 */
interface Case {
  readonly inCart?: string
  readonly agrees?: boolean
  readonly status?: SaleStatus
  readonly hasLeft?: boolean
}

// The first case leaves `agrees` at false, so it passes only if an empty cart raises no question.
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
  // Kept as a function, since a state object read here would not show the lines loaded later.
  const cart = registerStore.getState
  useShellStore.getState().setCurrentRouteId('orders')
  cart().clearCart()
  if (inCart) cart().loadSuspendedSale(saleOf(inCart))

  const refusal = await resumeSale({
    order: orderOf('cake'),
    mayReplaceCart: async () => agrees,
    readSale: async () => ({ ...saleOf('cake'), status }),
    isPageOpen: () => !hasLeft,
  })
  expect(refusal?.en).toBe(message)
  expect(useShellStore.getState().currentRouteId).toBe(route)
  // `String` joins the names with commas and turns an empty cart into '', as the cancelled case
  // expects.
  expect(String(cart().lines.map(({ name }) => name))).toBe(names)
})

const biscuit = { id: 'biscuit', sku: 'B', name: 'biscuit', sellingPrice: 3, taxRate: 15 }
const ended = { en: 'Paid', ar: 'مدفوع' }

// The last column counts the questions. They are answered with no, so 'tea,biscuit' stays on the
// orders page after one, while the cases with none reach the register.
test.each([
  ['the order in the cart keeps what was added', 'cake', [biscuit], null, 'cake,biscuit', 0],
  ['an order that was paid elsewhere gives way', 'tea', [], ended, 'cake', 0],
  ['but not what was added to it', 'tea', [biscuit], ended, 'tea,biscuit', 1],
])('%s', async (_, inCart, added, ticketEnd, names, questions) => {
  const cart = registerStore.getState
  useShellStore.getState().setCurrentRouteId('orders')
  cart().loadSuspendedSale(saleOf(inCart))
  for (const product of added) cart().addProduct(product)
  registerStore.setState({ ticketEnd })
  const mayReplaceCart = vi.fn(async () => false)
  const readSale = async () => ({ ...saleOf('cake'), status: 'suspended' as const })
  await resumeSale({ order: orderOf('cake'), mayReplaceCart, readSale, isPageOpen: () => true })
  expect(String(cart().lines.map(({ name }) => name))).toBe(names)
  expect(mayReplaceCart).toHaveBeenCalledTimes(questions)
  expect(useShellStore.getState().currentRouteId).toBe(questions === 0 ? 'register' : 'orders')
})
