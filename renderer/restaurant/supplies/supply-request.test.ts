/*
 * Runs the supply form's conversions against a test shop, so that creating and updating are judged
 * by what the shop returns afterwards. Covered are a new supply, an edit that must leave the other
 * product fields alone, two edits from the same outdated page, and the refusals.
 */
import { expect, test } from 'vitest'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { supplies } from './supply-labels.ts'
import { type SupplyForm, supplyForm, supplyRequest } from './supply-request.ts'

/**
 * The spaces around the name are there to be trimmed, and the price and alert level are text, as
 * typed. Tests that write to a shop replace the unit with a real one.
 */
const CUPS = { name: ' Paper cups ', unitId: 'piece', purchasePrice: '0.35', alertLevel: '200' }

test('a new supply is listed with the supplies and not on the menu', async () => {
  const shop = await openTestShop()
  const units = await shop.request('units:list', {})
  // With no supply to edit, the form proposes the first unit of the list.
  const { unitId } = supplyForm(undefined, units)
  await shop.request('products:create', supplyRequest({ ...CUPS, unitId }))

  expect((await shop.request('products:list', { itemKind: 'sale' })).items).toEqual([])
  expect((await shop.request('products:list', { itemKind: 'supply', status: 'active' })).items).toMatchObject(
    [
      {
        sku: expect.stringMatching(/^SUP-[0-9A-Z]+$/),
        name: 'Paper cups',
        unit: { id: units[0]?.id },
        purchasePrice: 0.35,
        sellingPrice: 0,
        minStock: 200,
        quantityOnHand: 0,
        barcodes: [],
      },
    ],
  )
})

// The product has values in many fields the dialog does not show, such as expiry, tax, barcodes
// and price levels. If the update dropped one of them, the comparison at the end would fail.
test('editing a supply changes its four fields and nothing else', async () => {
  const shop = await openTestShop()
  const units = await shop.request('units:list', {})
  const id = await createProduct(shop, {
    itemKind: 'supply',
    name: 'Milk',
    nameAr: 'حليب',
    supplierName: 'Oasis Dairy',
    description: 'Keep cold',
    categoryId: (await shop.request('categories:create', { name: 'Fridge' })).id,
    brandId: (await shop.request('brands:create', { name: 'Oasis' })).id,
    purchasePrice: 5,
    sellingPrice: 7,
    minStock: 4,
    maxStock: 60,
    initialStock: 12,
    trackExpiry: true,
    expiryDate: '2099-01-31',
    taxCategory: 'Z',
    taxExemptionCode: 'VATEX-SA-35',
    barcodes: [{ barcode: '628100' }, { barcode: '628200', isPrimary: true }],
    priceLevels: [{ key: 'staff', label: 'Staff', price: 6 }],
    imageMimeType: 'image/png',
    imageData: 'AAAA',
  })
  const before = await shop.request('products:get', id)
  // Numbers become plain text in the form: a price of 5 is "5", an alert level of 4 is "4".
  const form = supplyForm(before, units)
  expect(form).toEqual({ name: 'Milk', unitId: before.unit.id, purchasePrice: '5', alertLevel: '4' })

  const unitId = units.at(-1)?.id ?? ''
  const edited = { name: 'Whole milk', unitId, purchasePrice: '5.25', alertLevel: '' }
  await shop.request('products:update', supplyRequest(edited, before))

  // Barcode and price level rows may get new ids in an update, but their contents and order must
  // stay the same.
  const rewritten = <Row>(rows: Row[]) => rows.map(row => ({ ...row, id: expect.any(String) }))
  expect(await shop.request('products:get', id)).toEqual({
    ...before,
    name: 'Whole milk',
    nameEn: 'Whole milk',
    unit: expect.objectContaining({ id: unitId }),
    purchasePrice: 5.25,
    minStock: 0,
    barcodes: rewritten(before.barcodes),
    priceLevels: rewritten(before.priceLevels),
    updatedAt: expect.any(String),
  })
})

// The first save changes the price, the second the alert level, and both results must be there at
// the end.
test('an edit from a page that was opened earlier keeps what was changed since', async () => {
  const shop = await openTestShop()
  const opened = await shop.request('products:get', await createProduct(shop, { itemKind: 'supply' }))
  const save = async (change: Partial<SupplyForm>) => {
    // Both saves start from the record as first opened, like a page that was never loaded again.
    // Only `stored` is fresh.
    const entries = { ...supplyForm(opened, []), ...change }
    const stored = await shop.request('products:get', opened.id)
    return shop.request('products:update', supplyRequest(entries, opened, stored))
  }
  await save({ purchasePrice: '0.45' })
  // This form still holds the old price, but it equals the opened one and so does not count as a
  // change. The stored 0.45 wins, and 300 is added to it.
  expect(await save({ alertLevel: '300' })).toMatchObject({ purchasePrice: 0.45, minStock: 300 })
})

// The first row lacks both name and unit and expects the message about the name, which fixes the
// order of the checks. The last two rows exceed the limits for price and stock level.
test.each([
  [{ name: ' ', unitId: '' }, supplies.nameMissing],
  [{ unitId: '' }, supplies.unitMissing],
  [{ purchasePrice: '1000000000' }, supplies.priceInvalid],
  [{ alertLevel: '1000001' }, supplies.alertLevelInvalid],
])('a form with %j is refused', (change, { en }) => {
  expect(() => supplyRequest({ ...CUPS, ...change })).toThrow(en)
})
