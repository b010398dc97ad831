/*
 * Checks whose cart survives a sign-in: the last cashier's own, or one whose sale is being sent or
 * has no answer.
 */
import { beforeEach, expect, test } from 'vitest'
import { registerStore } from './register-store.ts'
import { startTicketOf } from './ticket-owner.ts'

const cart = registerStore.getState
const sale = { saleType: 'cash', lines: [], payments: [], saleDiscount: 0 } as const

beforeEach(() => {
  registerStore.setState(registerStore.getInitialState())
  // The last user is remembered outside registerStore, so resetting that store doesn't reset it.
  // This must come before the goods are added, since a change of user would clear them.
  startTicketOf('owner')
  cart().addProduct({ id: 'tea', sku: 'T', name: 'Tea', sellingPrice: 11.5, taxRate: 15 })
  cart().setSaleDiscount(5)
})

test.each([
  ['the same cashier', 'owner', () => {}, 5],
  ['another cashier', 'huda', () => {}, 0],
  [
    'another cashier, while the sale has no answer',
    'huda',
    () =>
      registerStore.setState({ unanswered: { request: { ...sale, lines: [], payments: [] }, cart: cart() } }),
    5,
  ],
  [
    'another cashier, while the sale is on its way',
    'huda',
    () => registerStore.setState({ isSending: true }),
    5,
  ],
])('%s signs in', (_, userId, before, saleDiscount) => {
  before()
  startTicketOf(userId)
  // The discount stands for the whole cart: 5 means that tea is kept too, 0 that both are gone.
  expect(cart()).toMatchObject({ saleDiscount, lines: saleDiscount ? [{ key: 'tea' }] : [] })
})
