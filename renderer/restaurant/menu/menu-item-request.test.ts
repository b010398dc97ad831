/*
 * Checks what the menu item dialog ends up storing, by sending the requests of `menuItemRequest`
 * to a test shop and comparing the product that comes back. Each case opens a new shop, edits a
 * form as the dialog would and saves it. The focus is on what an edit must leave alone: hidden
 * fields, another page's changes, and shelf prices that don't survive the way to a net price and
 * back. The last test needs no shop, since its forms are refused before anything is sent.
 */
import { expect, test } from 'vitest'
import type { SafeProductSummary } from '#contract/products.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { knownPriceOf } from '#renderer/catalog/shelf-price.ts'
import type { Label } from '#renderer/ui/language.ts'
import { type MenuItemForm, menuItemRequest, openingForm } from './menu-item-request.ts'

/**
 * What the cases have in common: a VAT rate of 15% in basis points, an untouched picture, and
 * nothing sent before.
 */
const context = {
  sent: [],
  systemRateBps: 1500,
  image: { status: 'unchanged' },
  t: ({ en }: Label) => en,
} as const

/** A latte at 12.00 with every field that the dialog doesn't show, and the dialog's save. */
async function openCafe() {
  const shop = await openTestShop()
  const unit = await shop.request('units:create', { name: 'Cup', symbol: 'cup' })
  const latte = await shop.request('products:create', {
    sku: 'LATTE',
    name: 'Latte',
    nameAr: 'لاتيه',
    description: 'Whole milk',
    supplierName: 'Hana',
    purchasePrice: 4,
    sellingPrice: 12,
    minStock: 5,
    maxStock: 20,
    initialStock: 7,
    unitId: unit.id,
    categoryId: (await shop.request('categories:create', { name: 'Drinks' })).id,
    brandId: (await shop.request('brands:create', { name: 'Sabah' })).id,
    barcodes: [{ barcode: '628100' }, { barcode: '628101', isPrimary: true }],
    priceLevels: [{ key: 'staff', label: 'Staff', price: 9 }],
    imageMimeType: 'image/png',
    imageData: 'AAAA',
  })
  // `product` is the item as the page opened it and may be out of date. `sent` stands for forms
  // that went out earlier without an answer.
  const save = async (
    change: Partial<MenuItemForm>,
    product?: SafeProductSummary,
    sent: readonly MenuItemForm[] = [],
  ) => {
    // Read just before saving, as the dialog does, so the request sees both the opened item and
    // the current one.
    const stored = product && (await shop.request('products:get', product.id))
    // Starts from the opened item, not the stored one, so an outdated page keeps its outdated
    // values.
    const form = { ...openingForm(product), ...change }
    return shop.request(
      product ? 'products:update' : 'products:create',
      menuItemRequest(form, { ...context, product, stored, sent, units: [unit] }),
    )
  }
  return { latte, save }
}

test('a new item gets a code that is also its barcode, and its price before VAT as cost', async () => {
  const { save } = await openCafe()
  const item = await save({ name: ' Mocha ', price: '20' })
  // 20 before VAT sells for 20 × 1.15 = 23. The request contains no purchase price, so the cost of
  // 20 is the net price, and `hasPurchasePrice` stays false.
  expect(item).toMatchObject({
    sku: expect.stringMatching(/^MENU-[0-9A-Z]{8}$/),
    name: 'Mocha',
    category: null,
    purchasePrice: 20,
    hasPurchasePrice: false,
    sellingPrice: 23,
    itemKind: 'sale',
    isActive: true,
    barcodes: [{ barcode: item.sku, isPrimary: true }],
  })
})

test('renaming an item changes nothing else, not even a shelf price that its net price would miss', async () => {
  const { latte, save } = await openCafe()
  // A save may give these rows other ids, so any string will do; the rest of each row must match.
  const withAnyId = (row: object) => ({ ...row, id: expect.any(String) })
  // 12.00 / 1.15 is 10.43 when rounded, but 10.43 × 1.15 comes to 11.99. Calculating the price
  // again from this text would take 0.01 off the item, so the rename below must keep 12.00.
  expect(openingForm(latte).price).toBe('10.43')
  expect(await save({ name: 'Caffè latte' }, latte)).toEqual({
    ...latte,
    name: 'Caffè latte',
    nameEn: 'Caffè latte',
    barcodes: latte.barcodes.map(withAnyId),
    priceLevels: latte.priceLevels.map(withAnyId),
    updatedAt: expect.any(String),
  })
})

test.each<[Partial<MenuItemForm>, Partial<SafeProductSummary>]>([
  [{ price: '10.44' }, { sellingPrice: 12.01, purchasePrice: 4 }],
  [{ price: '' }, { sellingPrice: 0 }],
  [
    { taxCategory: 'Z', taxExemptionCode: 'VATEX-SA-32' },
    { sellingPrice: 10.43, taxCategory: 'Z', taxExemptionCode: 'VATEX-SA-32' },
  ],
  [{ nameAr: ' لاتيه كبير ' }, { name: 'Latte', nameAr: 'لاتيه كبير' }],
  [{ nameAr: '' }, { name: 'Latte', nameAr: null }],
  [{ categoryId: '' }, { category: null }],
  [{ trackExpiry: true }, { trackExpiry: true }],
])('an edit of %j stores %j', async (change, stored) => {
  const { latte, save } = await openCafe()
  // A new net price of 10.44 gives 12.006, stored as 12.01, while the purchase price of 4 stays.
  // Zero-rating leaves the price text alone, so the item then sells for its net 10.43.
  expect(await save(change, latte)).toMatchObject(stored)
})

const zeroRated = { taxCategory: 'Z', taxExemptionCode: 'VATEX-SA-32' } as const

test.each<[Partial<MenuItemForm>, Partial<MenuItemForm>, Partial<SafeProductSummary>]>([
  [{ price: '20' }, { nameAr: 'لاتيه ساخن' }, { sellingPrice: 23, nameAr: 'لاتيه ساخن' }],
  [{ price: '20' }, { price: '30' }, { sellingPrice: 34.5 }],
  // typed with VAT, which leaves the text before VAT as it was
  [{ price: '20' }, { knownPrice: knownPriceOf(11.99, 1500) }, { sellingPrice: 11.99 }],
  [{ price: '20' }, zeroRated, { sellingPrice: 20, ...zeroRated }],
  // a dish costs what the form showed as its final price
  [zeroRated, { price: '20' }, { sellingPrice: 23, ...zeroRated }],
  [zeroRated, { price: '17.39', knownPrice: knownPriceOf(20, 1500) }, { sellingPrice: 20, ...zeroRated }],
  [zeroRated, { name: 'Caffè latte' }, { sellingPrice: 10.43, ...zeroRated }],
  [{ trackExpiry: true, categoryId: '' }, { name: 'Caffè latte' }, { trackExpiry: true, category: null }],
])(
  'what was changed to %j stays when another page, opened before, changes %j',
  async (first, second, stored) => {
    const { latte, save } = await openCafe()
    await save(first, latte)
    // Still the `latte` from before the first save, which makes this the outdated page. Fields it
    // didn't touch must keep the first save's values. A price typed here uses the VAT this page
    // showed: 20 becomes 23 even though the item has been zero-rated meanwhile.
    expect(await save(second, latte)).toMatchObject(stored)
  },
)

test.each<Partial<MenuItemForm>>([{ price: '20' }, { categoryId: '' }, zeroRated])(
  'what was stored without an answer goes back to what it was: %j',
  async change => {
    const { latte, save } = await openCafe()
    await save(change, latte)
    const { category, sellingPrice, taxCategory } = latte
    // The form as it went out the first time. The next save enters the opening values again, so
    // without this record nothing would look changed and the stored edit would remain.
    const sent = [{ ...openingForm(latte), ...change }]
    // The price must return to 12.00, also after zero-rating, and not to the 11.99 that the net
    // text of 10.43 would give.
    expect(await save({}, latte, sent)).toMatchObject({ category, sellingPrice, taxCategory })
  },
)

test('an exempt item opens with its shelf price, and gets VAT on top when it becomes standard-rated', async () => {
  const { save } = await openCafe()
  // No VAT is added, so 2 is also the shelf price. The form carries no exemption code, yet the
  // stored item has one.
  const item = await save({ name: 'Water', price: '2', taxCategory: 'E' })
  expect(openingForm(item)).toMatchObject({ price: '2', taxExemptionCode: 'VATEX-SA-29' })
  // The unchanged 2 now counts as the price before VAT: 2 × 1.15 = 2.30.
  expect(await save({ taxCategory: 'S', taxExemptionCode: null }, item)).toMatchObject({ sellingPrice: 2.3 })
})

test.each([
  [{ name: ' ' }, 'Item name is required'],
  [{ price: '-1' }, 'Invalid price'],
  [{ price: '999999999' }, 'Invalid price'],
  [{}, 'No unit found — create a unit from Products first'],
])('a new item with %j and no units is refused', (change, message) => {
  // A new form opens with the price '0', so the case without changes passes the checks of name and
  // price and fails at the missing unit. The other cases lack a unit too, which shows that name
  // and price are checked first.
  const form = { ...openingForm(), name: 'Mocha', ...change }
  expect(() => menuItemRequest(form, { ...context, units: [] })).toThrow(message)
})
