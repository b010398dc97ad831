/*
 * Checks what the cart keeps when a sale gets no answer, and which key the next try carries. The
 * tests run against the real register store and a fake `complete` that fails with a network error
 * unless another failure is queued, so `pay` expects a rejection. They start from one product and
 * pay twice, with a change to the cart or to the failure in between, then read the recorded keys
 * and the store.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { AuthDomainError, refusal } from '#contract/domain-error.ts'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import type { CompleteSaleInput } from '#contract/sales.ts'
import { registerStore, sentSaleOf } from '../cart/register-store.ts'
import { EMPTY_BUYER } from '../customers/buyer.ts'
import { sendSale } from './send-sale.ts'

const cart = registerStore.getState
const complete = vi.fn(async (_sale: unknown, _key: string) => {
  throw new Error('Failed to fetch')
})
vi.stubGlobal('desktopApi', { sales: { complete } })
vi.stubGlobal('addEventListener', () => {})

const scan = (id: string) => cart().addProduct({ id, sku: id, name: id, sellingPrice: 11.5, taxRate: 15 })
/**
 * Returns the very object it sent: the tests compare it with `toBe`, which an equal copy would not
 * pass.
 */
async function pay(): Promise<CompleteSaleInput> {
  const sale: CompleteSaleInput = {
    saleType: 'cash',
    lines: cart().toCartInput(),
    payments: [{ method: 'card', amount: 11.5 }],
    saleDiscount: 0,
  }
  await expect(sendSale(sale)).rejects.toThrow()
  return sale
}
const keys = () => complete.mock.calls.map(([, key]) => key)

beforeEach(() => {
  cart().clearCart()
  // Drops the recorded calls but keeps the implementation, so the default network error still
  // applies to the next test.
  complete.mockClear()
  scan('tea')
})

test.each([
  ['nothing', () => {}, true],
  ['the selection', () => cart().selectLine(''), true],
  ['the last line, which stays', () => cart().removeLine('tea'), true],
  ['a quantity', () => cart().setQuantity('tea', 2), false],
  ['the buyer', () => registerStore.setState({ buyer: EMPTY_BUYER }), false],
  ['the order type', () => registerStore.setState({ orderType: 'takeaway' }), false],
])('after a change of %s, a sale without an answer goes out as it was: %s', async (_, change, isSame) => {
  const sale = await pay()
  change()
  expect(sentSaleOf(cart())).toBe(isSame ? sale : undefined)
  await pay()
  // One distinct key over both payments, even where the cart was changed in between.
  expect(new Set(keys()).size).toBe(1)
})

test('a cart that was cleared is another sale', async () => {
  await pay()
  cart().clearCart()
  scan('tea')
  expect(sentSaleOf(cart())).toBeUndefined()
  await pay()
  expect(new Set(keys()).size).toBe(2)
})

test.each([
  ['refused', refusal(failureMessages.amountTooLarge, { isRecorded: false }), ['tea'], false],
  ['not allowed to this user', new AuthDomainError('AUTH_FORBIDDEN'), ['tea'], true],
  ["another user's", refusal(failureMessages.recordedByAnother, { isRecorded: true }), [], false],
])('a sale without an answer that turns out to be %s', async (_, failure, products, isUnanswered) => {
  await pay()
  complete.mockRejectedValueOnce(failure)
  // A recorded refusal is queued twice, so that a second call within the same payment meets it too
  // and not the default network error.
  if (failure.isRecorded) complete.mockRejectedValueOnce(failure)
  await pay()
  // Only the failure with `isRecorded` makes `sendSale` clear the cart; the other two leave the
  // tea in it.
  expect(cart().lines.map(line => line.productId)).toEqual(products)
  expect(cart().unanswered !== null).toBe(isUnanswered)
})
