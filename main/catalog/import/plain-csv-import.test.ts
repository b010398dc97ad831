import { expect, test } from 'vitest'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

const HEADER = 'SKU, Name,unit,PurchasePrice,sellingPrice,category,barcode,minStock,maxStock'

test('each line of a plain CSV becomes a product or says why not', async () => {
  const shop = await openTestShop()
  await createProduct(shop, { sku: 'OLD', barcodes: [{ barcode: '999' }] })
  const lines = [
    HEADER,
    'TEA,Tea,pc,4,10.00,Drinks,111| 222,x,9',
    '',
    'OLD,Old,pc,4,10',
    ',Nameless,pc,4,10',
    'A,A,box?,4,10',
    'B,B,pc,4,ten',
    'C,C,pc,,10',
    'D,D,pc,4,10,Snacks,999',
    'E,E,pc,4,999999999',
    'F,F,pc,4,10,,,5,many',
    'G,,pc,4,10',
  ]
  const { rows, ...counts } = await shop.request('products:import', { csv: lines.join('\r\n') })
  expect(counts).toEqual({ created: 1, skipped: 1, failed: 8 })
  expect(rows.map(({ row, sku, status, message }) => [row, sku, status, message])).toEqual([
    [2, 'TEA', 'created', 'Imported successfully.'],
    [3, 'OLD', 'skipped', 'SKU already exists.'],
    [4, 'row-4', 'failed', 'SKU is required.'],
    [5, 'A', 'failed', 'Unit symbol "box?" was not found.'],
    [6, 'B', 'failed', 'A finite decimal amount is required.'],
    [7, 'C', 'failed', 'A finite decimal amount is required.'],
    [8, 'D', 'failed', 'Barcode 999 is already assigned to another product.'],
    [9, 'E', 'failed', 'Invalid selling price: with VAT it is too high'],
    [10, 'F', 'failed', expect.stringMatching(/^Invalid maximum stock: /)],
    [11, 'G', 'failed', 'Missing required field: name'],
  ])
  expect(rows.map(({ labels }) => labels?.[0]?.ar).slice(0, 4)).toEqual([
    'تم الاستيراد بنجاح.',
    'رمز المنتج موجود بالفعل.',
    'رمز المنتج مطلوب.',
    'لا توجد وحدة مفعّلة رمزها «\u2068box?\u2069».',
  ])
  expect(await shop.request('products:find-by-barcode', '222')).toMatchObject({
    sku: 'TEA',
    sellingPrice: 11.5,
    category: { name: 'Drinks' },
    minStock: 0,
    maxStock: 9,
    quantityOnHand: 0,
    barcodes: [
      { barcode: '111', isPrimary: true },
      { barcode: '222', isPrimary: false },
    ],
  })
  const [record] = (await shop.request('audit:list', { entity: 'Product' })).items
  expect(record).toMatchObject({
    action: 'product.import',
    newValue: { created: 1, skipped: 1, failed: 8, totalRows: 10 },
  })
})

test.each([
  [HEADER, 'CSV must include a header row and at least one data row.'],
  ['sku,name,unit,sellingprice\nA,A,pc,1', 'Missing required CSV column: purchaseprice'],
])('the plain CSV %j is refused', async (csv, message) => {
  const { request } = await openTestShop()
  await expect(request('products:import', { csv })).rejects.toMatchObject({ message })
})
