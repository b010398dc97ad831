import { expect, test, vi } from 'vitest'
import { registerStore } from '../cart/register-store.ts'
import { sendSale } from './send-sale.ts'

test('a cart whose sale has no answer keeps its last line and its key, until it is cleared', async () => {
  const keys: string[] = []
  const complete = async (_: unknown, key: string) => {
    keys.push(key)
    throw new Error('Failed to fetch')
  }
  vi.stubGlobal('desktopApi', { sales: { complete } })
  vi.stubGlobal('addEventListener', () => {})
  vi.stubGlobal('removeEventListener', () => {})
  const cart = registerStore.getState
  const scanAndPay = async () => {
    cart().addProduct({ id: 'tea', sku: 'T', name: 'Tea', sellingPrice: 11.5, taxRate: 15 })
    await expect(
      sendSale({ saleType: 'cash', lines: cart().toCartInput(), payments: [], saleDiscount: 0 }),
    ).rejects.toThrow()
  }

  await scanAndPay()
  cart().removeLine('tea')
  expect(cart()).toMatchObject({ isUnanswered: true, lines: [{ key: 'tea' }] })
  await scanAndPay()
  cart().clearCart()
  expect(cart()).toMatchObject({ isUnanswered: false, lines: [] })
  await scanAndPay()
  expect(keys.map(key => keys.indexOf(key))).toEqual([0, 0, 2])
})
