/*
 * Checks which open notices addToCart settles, through the real notice store.
 */
import { beforeEach, expect, test } from 'vitest'
import type { SafeProductSummary } from '#contract/products.ts'
import { addToCart } from './add-to-cart.ts'
import { dismissNotices, keepNotice, noticeStore } from './notices.ts'

// adding reads no other fields
const tea = {
  id: 'tea',
  sku: 'TEA-1',
  name: 'Tea',
  sellingPrice: 10,
  taxRate: 15,
  barcodes: [{ barcode: '6281000000010' }, { barcode: '6281000000027' }],
} as SafeProductSummary

// The store is shared by the whole module, so notices of one test would reach the next.
beforeEach(dismissNotices)

// The cases are the SKU in small letters, another barcode of the product, the entered code itself,
// and the name.
test.each([
  ['tea-1', '6281000000010'],
  ['6281000000010', '6281000000027'],
  ['012345678905', '012345678905'], // found without its zero
  ['Tea', undefined],
])('goods that were not added as "%s" are settled when they come as "%s"', (about, code) => {
  keepNotice({ en: 'Not added', ar: 'لم يُضف' }, about)
  // A notice is settled only if it is older than the entry, hence the added millisecond.
  addToCart(tea, { enteredAt: performance.now() + 1, code })
  expect(noticeStore.getState().notices).toEqual([])
})

test('a scan that was too long to be used stays in sight when other goods come by name', () => {
  keepNotice({ en: 'Too long', ar: 'أطول من اللازم' })
  addToCart(tea, { enteredAt: performance.now() + 1 })
  expect(noticeStore.getState().notices).toHaveLength(1)
})
