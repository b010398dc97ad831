/*
 * Checks the notes and the fixed fields of a café checkout, built from the register's state with a
 * few fields replaced.
 */
import { expect, test } from 'vitest'
import { registerStore } from '#renderer/sales/cart/register-store.ts'
import { orderTagOf, restaurantCheckoutInput } from './checkout-input.ts'

/**
 * `[dine-in][T4]` takes 13 characters and its line feed one, so 486 of 500 remain for the note.
 * After 485 letters the cut would split the cake emoji, which is therefore dropped whole.
 */
const x = (count: number) => 'x'.repeat(count)

test.each([
  ['dine-in', 'T4', ' no rush ', '[dine-in][T4]\nno rush'],
  ['dine-in', undefined, '   ', '[dine-in]'],
  ['takeaway', 'T4', '', '[takeaway]'],
  ['dine-in', 'T4', x(490), `[dine-in][T4]\n${x(486)}`],
  ['dine-in', 'T4', `${x(485)}🍰`, `[dine-in][T4]\n${x(485)}`],
] as const)('the notes of a %s order at table %s (%#)', (orderType, tableCode, orderNote, notes) => {
  const cart = { ...registerStore.getState(), orderNote }
  expect(restaurantCheckoutInput(cart, orderTagOf(orderType, tableCode), []).notes).toBe(notes)
})

test('a resumed sale is completed by its id, as a cash sale without customer, with the platform’s discount', () => {
  // Credit and a customer are set on purpose, to show that both are overridden.
  const resumed = { activeSaleId: 'ticket', saleType: 'credit', customerId: 'huda', saleDiscount: 5 } as const
  expect(
    restaurantCheckoutInput({ ...registerStore.getState(), ...resumed }, '[takeaway]', []),
  ).toMatchObject({
    saleId: 'ticket',
    saleType: 'cash',
    customerId: null,
    saleDiscount: 5,
  })
})
