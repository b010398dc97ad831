/*
 * Sends the stock dialog's form through the desktop bridge to the router of a test shop, so that
 * the typed text is judged by the service's answer.
 */
import { expect, test, vi } from 'vitest'
import { createDesktopApi, type Invoke } from '#bridge/desktop-api.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { sendStockAction } from './stock-action.ts'

test('an emptied quantity doesn’t take all goods off the stock; a typed 0 does', async () => {
  const shop = await openTestShop()
  const invoke: Invoke = ({ channel }, payload, key) => shop.router.request(channel, payload, () => {}, key)
  vi.stubGlobal(
    'desktopApi',
    createDesktopApi(invoke, () => () => {}),
  )
  const productId = await createProduct(shop, { initialStock: 10 })
  const others = { unitCost: '', producedAt: '', expiresAt: '', batchNumber: '', notes: '' }
  const adjustTo = (quantity: string) =>
    sendStockAction('adjust', { ...others, type: 'damage', productId, quantity }, crypto.randomUUID())
  // Refused because '' becomes NaN, so the stock is still 10 for the next step.
  await expect(adjustTo('')).rejects.toThrow('A counted quantity is a whole number')
  // The 0 is what was counted, not a change: 0 − 10 gives −10.
  expect(await adjustTo('0')).toMatchObject({ quantityDelta: -10 })
})
