/*
 * Checks how the entries of the product form become a create or update request, and which unit a
 * new product gets. Most cases call productRequest directly with a small context and compare the
 * result, in two of them after parsing it with the contract schema. One case runs against a test
 * shop, because it needs several saves in a row from the same outdated page.
 */
import { expect, test } from 'vitest'
import type { SafeUnitSummary } from '#contract/catalog.ts'
import {
  createProductInputSchema,
  type SafeProductSummary,
  updateProductInputSchema,
} from '#contract/products.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { defaultUnitId } from './default-unit.ts'
import { openingForm, type ProductEntries, productRequest } from './product-request.ts'
import { knownPriceOf } from './shelf-price.ts'
import { unchangedProduct } from './unchanged-product.ts'

const now = '2026-12-26T08:00:00.000Z'
const unit = (id: string, name: string, symbol: string, isActive = true): SafeUnitSummary => {
  return { id, name, symbol, isActive, productCount: 0, createdAt: now, updatedAt: now }
}
const box = unit('box', 'Box', 'box')
/**
 * Box comes first on purpose: a default of piece then shows that the unit is found by what it is
 * and not by its place in the list.
 */
const units = [box, unit('piece', 'Piece', 'pc')]
/**
 * The blanks around the texts must be gone from the request.
 */
const form = {
  sku: ' TEA-1 ',
  name: ' Tea ',
  nameAr: ' شاي ',
  price: '100',
  trackExpiry: false,
}
/**
 * Without a product in it, this context makes productRequest build a new product.
 */
const context = { sent: [], units, systemRateBps: 1500, image: { status: 'unchanged' } } as const

test('a new product starts without a purchase price, with its SKU as barcode and nothing in stock', () => {
  const request = productRequest(form, context)
  // The typed 100 is before VAT, and at 1500 basis points the request carries 100 × 1.15 = 115.
  // Parsing first makes sure that the contract accepts the request.
  expect(createProductInputSchema.parse(request)).toEqual({
    sku: 'TEA-1',
    name: 'Tea',
    nameAr: 'شاي',
    unitId: 'piece',
    categoryId: null,
    brandId: null,
    sellingPrice: 115,
    minStock: 0,
    maxStock: null,
    initialStock: 0,
    expiryDate: null,
    trackExpiry: false,
    isActive: true,
    barcodes: [{ barcode: 'TEA-1', isPrimary: true }],
    priceLevels: [],
  })
})

// A dot, a length of two and an underscore each rule out the barcode, while the hyphen in TEA-1
// above does not. The SKU itself is still accepted.
test.each(['A.1', 'AB', 'TEA_1'])('the SKU %s is not used as a barcode', sku => {
  expect(productRequest({ ...form, sku }, context).barcodes).toEqual([])
})

/**
 * Inactive, with an exact price level, stock limits and a supplier, so that a field lost or reset
 * by an edit shows up in the comparison.
 */
const tea: SafeProductSummary = {
  id: 'p1',
  sku: 'TEA-1',
  name: 'Tea',
  nameAr: 'شاي',
  nameEn: 'Tea',
  supplierName: 'Hana',
  description: 'AR: شاي | Supplier: Hana | In bags | 20 g',
  category: { id: 'c1', name: 'Drinks' },
  brand: { id: 'b1', name: 'Sabah' },
  unit: box,
  purchasePrice: 4,
  hasPurchasePrice: true,
  sellingPrice: 10,
  taxRate: 15,
  minStock: 5,
  maxStock: 20,
  trackExpiry: true,
  isActive: false,
  taxCategory: 'S',
  taxExemptionCode: null,
  itemKind: 'supply',
  hasImage: true,
  imageMimeType: 'image/png',
  barcodes: [{ id: 'n1', barcode: '628100', isPrimary: true }],
  priceLevels: [{ id: 'l1', key: 'vip', label: 'VIP', price: 9 }],
  quantityOnHand: 7,
  expiryDate: null,
  createdAt: now,
  updatedAt: now,
}
/**
 * 8.70 plus 15% is 10.005, yet the request must carry exactly the 10 that is stored: the round
 * trip through the net price may not move the shelf price by a cent.
 */
const edit = { ...openingForm(tea), name: 'Herbs', nameAr: 'أعشاب', price: '8.70', trackExpiry: false }

test('an existing product keeps what the form does not show', () => {
  const editing = { ...context, product: tea, image: { status: 'removed' } } as const
  // The parts of the description that repeat the Arabic name and the supplier are dropped, leaving
  // 'In bags | 20 g'. The removed image is sent as null in both fields, since absent ones would
  // keep it.
  const request = productRequest(edit, editing)
  expect(updateProductInputSchema.parse(request)).toEqual({
    productId: 'p1',
    sku: 'TEA-1',
    name: 'Herbs',
    nameAr: 'أعشاب',
    supplierName: 'Hana',
    description: 'In bags | 20 g',
    categoryId: 'c1',
    brandId: 'b1',
    unitId: 'box',
    purchasePrice: 4,
    sellingPrice: 10,
    taxRate: 15,
    minStock: 5,
    maxStock: 20,
    expiryDate: null,
    trackExpiry: false,
    isActive: false,
    barcodes: [{ barcode: '628100', isPrimary: true }],
    priceLevels: [{ key: 'vip', label: 'VIP', price: 9 }],
    imageMimeType: null,
    imageData: null,
  })
  // A product without barcodes gets its SKU as the primary one, just as a new product does.
  const bare = productRequest(edit, { ...editing, product: { ...tea, barcodes: [] } })
  expect(bare.barcodes).toEqual([{ barcode: 'TEA-1', isPrimary: true }])
  expect(productRequest({ ...edit, nameAr: ' ' }, editing).nameAr).toBeUndefined()
})

test('an edit from a page that was opened earlier changes nothing else that was changed since', async () => {
  const shop = await openTestShop()
  // This copy stays as it was for the whole test, like a page left open, while the shop moves on.
  const opened = await shop.request('products:get', await createProduct(shop, { sellingPrice: 6.5 }))
  const save = async (change: Partial<ProductEntries>) => {
    // Read again at each save, as the form dialog does before it sends.
    const stored = await shop.request('products:get', opened.id)
    const editing = { ...context, product: opened, stored }
    return shop.request(
      'products:update',
      updateProductInputSchema.parse(productRequest({ ...openingForm(opened), ...change }, editing)),
    )
  }
  // The first save raises the price from 6.5 to 7.5: 7.5 / 1.15 is 6.5217, hence the net text
  // 6.52.
  await save({ price: '6.52', knownPrice: knownPriceOf(7.5, 1500) })
  // A change from elsewhere: purchase price, barcode and price level now differ from the opened
  // copy.
  await shop.request('products:update', {
    ...unchangedProduct(await shop.request('products:get', opened.id)),
    purchasePrice: 5,
    barcodes: [{ barcode: '628100', isPrimary: true }],
    priceLevels: [{ key: 'vip', label: 'VIP', price: 7 }],
  })
  await shop.request('products:disable', opened.id)
  // The form still opens with the old 6.5, but its price was not touched, so the stored 7.5 must
  // remain. The same goes for the other values and for the disabled state.
  expect(await save({ nameAr: 'حليب' })).toMatchObject({
    nameAr: 'حليب',
    sellingPrice: 7.5,
    purchasePrice: 5,
    barcodes: [{ barcode: '628100' }],
    priceLevels: [{ price: 7 }],
    isActive: false,
  })
})

test('a price typed with VAT is charged, also if the product has become exempt since the page was opened', () => {
  // 20 / 1.15 is 17.391, so 17.39 is the net text that belongs to 20. Although the stored product
  // is now in another tax category, the amount typed with VAT stays 20 and does not drop to 17.39.
  const entries = { ...openingForm(tea), price: '17.39', knownPrice: knownPriceOf(20, 1500) }
  const stored = { ...tea, taxCategory: 'E' } as const
  expect(productRequest(entries, { ...context, product: tea, stored })).toMatchObject({ sellingPrice: 20 })
})

test('a price that only stands in for the purchase price is not sent as one', () => {
  // purchasePrice still holds 4 here; the flag alone must keep it out of the request.
  const product = { ...tea, hasPurchasePrice: false }
  expect(productRequest(edit, { ...context, product }).purchasePrice).toBeUndefined()
})

test.each([
  [{ sku: ' ' }, 'الرمز (SKU) مطلوب ويجب أن يكون أحرف/أرقام فقط'],
  [{ sku: 'PRD 001' }, 'الرمز يجب أن يكون أحرف إنجليزية/أرقام/ . _ - فقط'],
  [{ name: ' ' }, 'الاسم مطلوب'],
  [{ price: '999999999999' }, 'السعر غير صالح'],
  [{}, 'لا توجد وحدة افتراضية — أنشئ وحدة أولا'],
])('a form with %j is refused', (change, message) => {
  // No unit is active in any row, so the first four also show that their own fault is reported
  // ahead of the missing unit. The row without a change gets as far as the unit.
  const disabled = [unit('box', 'Box', 'box', false)]
  expect(() => productRequest({ ...form, ...change }, { ...context, units: disabled })).toThrow(message)
})

// The Arabic name is matched despite the blanks around it, and a disabled piece is passed over in
// favour of an active box. An empty list gives an empty id instead of an error.
test.each([
  ['the piece', units, 'piece'],
  ['the piece by its Arabic name', [box, unit('habba', ' حبة ', 'h')], 'habba'],
  ['the first active unit when no piece is active', [unit('old', 'Piece', 'PCS', false), box], 'box'],
  ['empty when there are no units', [], ''],
])('the default unit is %s', (_, list, id) => expect(defaultUnitId(list)).toBe(id))
