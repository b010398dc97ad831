import { expect, test } from 'vitest'
import type { SafeUnitSummary } from '#contract/catalog.ts'
import {
  createProductInputSchema,
  type SafeProductSummary,
  updateProductInputSchema,
} from '#contract/products.ts'
import { defaultUnitId } from './default-unit.ts'
import { productRequest } from './product-request.ts'
import { knownPriceOf } from './shelf-price.ts'

const now = '2026-12-26T08:00:00.000Z'
const unit = (id: string, name: string, symbol: string, isActive = true): SafeUnitSummary => {
  return { id, name, symbol, isActive, productCount: 0, createdAt: now, updatedAt: now }
}
const box = unit('box', 'Box', 'box')
const units = [box, unit('piece', 'Piece', 'pc')]
const form = {
  sku: ' TEA-1 ',
  name: ' Tea ',
  nameAr: ' شاي ',
  price: '100',
  trackExpiry: false,
  image: { status: 'unchanged' },
} as const

test('a new product starts without a purchase price, with its SKU as barcode and nothing in stock', () => {
  const request = productRequest(form, { units, rateBps: 1500 })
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

test.each(['A.1', 'AB', 'TEA_1'])('the SKU %s is not used as a barcode', sku => {
  expect(productRequest({ ...form, sku }, { units, rateBps: 1500 }).barcodes).toEqual([])
})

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
const edit = { ...form, name: 'Herbs', nameAr: 'أعشاب', price: '8.70', image: { status: 'removed' } } as const

test('an existing product keeps what the form does not show', () => {
  const context = { product: tea, units, rateBps: 1500, knownPrice: knownPriceOf(10, 1500) }
  const request = productRequest(edit, context)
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
  const bare = productRequest(edit, { ...context, product: { ...tea, barcodes: [] } })
  expect(bare.barcodes).toEqual([{ barcode: 'TEA-1', isPrimary: true }])
  expect(productRequest({ ...edit, nameAr: ' ' }, context).nameAr).toBeUndefined()
})

test('a price that only stands in for the purchase price is not sent as one', () => {
  const context = { product: { ...tea, hasPurchasePrice: false }, units, rateBps: 1500 }
  expect(productRequest(edit, context).purchasePrice).toBeUndefined()
})

test.each([
  [{ sku: ' ' }, 'الرمز (SKU) مطلوب ويجب أن يكون أحرف/أرقام فقط'],
  [{ sku: 'PRD 001' }, 'الرمز يجب أن يكون أحرف إنجليزية/أرقام/ . _ - فقط'],
  [{ name: ' ' }, 'الاسم مطلوب'],
  [{ price: '999999999999' }, 'السعر غير صالح'],
  [{}, 'لا توجد وحدة افتراضية — أنشئ وحدة أولا'],
])('a form with %j is refused', (change, message) => {
  const disabled = [unit('box', 'Box', 'box', false)]
  expect(() => productRequest({ ...form, ...change }, { units: disabled, rateBps: 1500 })).toThrow(message)
})

test.each([
  ['the piece', units, 'piece'],
  ['the piece by its Arabic name', [box, unit('habba', ' حبة ', 'h')], 'habba'],
  ['the first active unit when no piece is active', [unit('old', 'Piece', 'PCS', false), box], 'box'],
  ['empty when there are no units', [], ''],
])('the default unit is %s', (_, list, id) => expect(defaultUnitId(list)).toBe(id))
