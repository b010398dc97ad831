/*
 * Runs the product import, its preview and the export through the requests of a test shop, and
 * compares answers and stored records. Each test opens its own shop, so nothing carries over
 * between cases. Some tests send a whole CSV or spreadsheet file as base64; others go through a
 * helper that parses the lines here and sends finished rows. Expected row numbers count the header
 * line as row 1, so the first product stands in row 2.
 */
import { read, utils, write } from '@e965/xlsx'
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import type {
  ProductImportChoices,
  ProductImportExecuteResult,
  ProductImportProgress,
} from '#contract/product-import.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell, startShift } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { balanceOf } from '../stock/balance.ts'
import { rowMapper, suggestColumnMapping } from './column-mapping.ts'
import { parseCsvText } from './csv.ts'

type Shop = Awaited<ReturnType<typeof openTestShop>>
/**
 * Partial, so that a case names just the modes it is about and the defaults apply to the rest.
 */
type Choices = Partial<ProductImportChoices>

const csvFile = (lines: readonly string[]) => ({
  fileName: 'products.csv',
  mimeType: 'text/csv',
  dataBase64: Buffer.from(lines.join('\n')).toString('base64'),
})
/** Imports what the lines of a CSV file say, without the process that reads files. */
function importLines({ request }: Shop, lines: readonly string[], choices: Choices = {}) {
  const file = parseCsvText(lines.join('\n'))
  // The columns are matched by the same suggestion that a file without a mapping gets, so the
  // header names in the lines have to be ones it knows.
  const toValues = rowMapper(file, suggestColumnMapping(file.headers))
  return request('products:import-execute', { rows: file.rows.map(toValues), ...choices })
}
const update = { duplicateSkuMode: 'update' } as const
const scan = ({ request }: Shop, barcode: string) => request('products:find-by-barcode', barcode)
/**
 * Gives undefined if no product has the barcode. The codes come in the product's own order, which
 * the tests below compare as well.
 */
const barcodesOf = async (shop: Shop, barcode: string) =>
  (await scan(shop, barcode))?.barcodes.map(each => each.barcode)

const COLUMNS = 'sku,name,unit,purchasePrice,sellingPrice'

test('the preview counts repeated codes, and names the row that had them first', async () => {
  const { request } = await openTestShop()
  // The blank line is dropped and takes no number: the rows are 2 to 5. Row 3 repeats the SKU in
  // another case, and row 4 repeats 111 as its second code.
  const lines = [
    `${COLUMNS},ean`,
    'A,a,pc,1,2,111',
    '',
    'a,a,pc,1,2,222',
    'B,b,pc,1,2,333|111',
    'C,c,pc,3,2,',
  ]
  const { rows, headers, suggestedMapping, ...counts } = await request(
    'products:import-preview',
    csvFile(lines),
  )
  expect(counts).toEqual({
    totalRows: 4,
    validRows: 1,
    warningRows: 2,
    errorRows: 1,
    duplicateSkuRows: 1,
    duplicateBarcodeRows: 1,
    changedStockRows: 0,
  })
  expect(suggestedMapping).toMatchObject({ ean: 'barcode' })
  // The row with the error comes first, the others follow in file order.
  expect(rows.map(({ rowNumber, messages }) => [rowNumber, ...messages])).toEqual([
    [3, 'Duplicate SKU in file (row 2)'],
    [2, 'Ready to import'],
    [4, 'Duplicate barcode in file (row 2)'],
    [5, 'Selling price is below purchase price'],
  ])
  // A mapping that is given replaces the suggestion instead of adding to it. Name, unit and prices
  // then have no column, so all four rows are errors.
  const mapping = { sku: 'sku' }
  expect(await request('products:import-preview', { ...csvFile(lines), mapping })).toMatchObject({
    errorRows: 4,
    suggestedMapping: mapping,
  })
})

// Rows 3 to 8 are wrong under any of these choices. Row 9 is refused in the second case for asking
// for MILK-1, which another product has; in the third it passes, even with a stock of -1, as TEA
// already exists. With both modes on fail, each row that meets a known SKU or barcode is refused
// too.
test.each<[Choices, refused: number[]]>([
  [{}, [3, 4, 5, 6, 7, 8]],
  [{ duplicateSkuMode: 'update', duplicateBarcodeMode: 'update' }, [3, 4, 5, 6, 7, 8, 9]],
  [{ duplicateSkuMode: 'update', replaceStock: true }, [3, 4, 5, 6, 7, 8]],
  [{ duplicateSkuMode: 'fail', duplicateBarcodeMode: 'fail' }, [3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13]],
])('with %j the preview refuses what the import would, and nothing else', async (choices, refused) => {
  const shop = await openTestShop()
  await importLines(shop, [`${COLUMNS},barcode`, 'TEA,Tea,pc,1,2,TEA-1', 'MILK,Milk,pc,1,2,MILK-1'])
  // The rows also depend on each other. PAN wants the barcode that NEW gets in this same file, and
  // under an update MILK changes its code to MILK-2 before JUG asks for MILK-1.
  const file = csvFile([
    `${COLUMNS},barcode,minStock,maxStock,initialStock`,
    'NEW,New,pc,1,2,NEW-1,,,5',
    'BOX,Box,crate,1,2,,,,',
    'SALT,Salt,pc,1,999999999,,,,',
    `MANY,Many,pc,1,2,${Array.from({ length: 21 }, (_, index) => `M-${index}`).join('|')},,,`,
    'LOW,Low,pc,1,2,,9,5,',
    'HALF,Half,pc,1,2,,,,2.5',
    'LESS,Less,pc,1,2,,,,-1',
    'TEA,Tea,pc,1,2,MILK-1,,,-1',
    'CUP,Cup,pc,1,2,MILK-1,,,',
    'PAN,Pan,pc,1,2,NEW-1,,,',
    'MILK,Milk,pc,1,2,MILK-2,,,3',
    'JUG,Jug,pc,1,2,MILK-1,,,',
  ])
  // The preview has to run first, because the import changes the shop that it compares with.
  const preview = await shop.request('products:import-preview', { ...file, ...choices })
  const errors = preview.rows.filter(({ status }) => status === 'error')
  expect(errors.map(({ rowNumber }) => rowNumber)).toEqual(refused)
  const { rows } = await shop.request('products:import-execute', { file, ...choices })
  const failed = rows.filter(({ status }) => status === 'failed')
  // An imported row has one message, a previewed row may have several; the last of them is the one
  // that has to agree.
  expect(failed.map(({ row, message }) => [row, message])).toEqual(
    errors.map(({ rowNumber, messages }) => [rowNumber, messages.at(-1)]),
  )
})

test('the preview answers a bad row first, however far down it stands', async () => {
  const { request } = await openTestShop()
  // 600 good rows fill the 500 places of the answer, and the bad one stands at 600 + 2 = 602. It
  // still gets a place, ahead of row 2.
  const lines = Array.from({ length: 600 }, (_, i) => `S${i},Thing,pc,1,2`)
  const { rows } = await request('products:import-preview', csvFile([COLUMNS, ...lines, 'BAD,Thing,pc,1,x']))
  expect(rows).toHaveLength(500)
  expect(rows.slice(0, 2)).toMatchObject([{ rowNumber: 602, status: 'error' }, { rowNumber: 2 }])
})

test('an import creates products with all that belongs to them', async () => {
  const shop = await openTestShop()
  const file = csvFile([
    `${COLUMNS},nameAr,barcode,category,brand,maxStock,initialStock`,
    'TEA,Tea,pc,4,15.00,شاي,6291|6292,Drinks,Leaf,100,12',
    'MATE,Mate,pc,4,15.01,,,Drinks,,,',
    'MILK,Milk,PC,4,15,,,,Farm,,',
    'SALT,Salt,pc,1,999999999,,,,,,',
  ])
  const result = await shop.request('products:import-execute', { file })
  expect(result).toMatchObject({ processed: 4, total: 4, created: 2, updated: 0, skipped: 0, failed: 2 })
  // Failed rows lead the answer. PC fails although pc exists, as a unit symbol is matched with its
  // case.
  expect(result.rows).toMatchObject([
    { row: 4, sku: 'MILK', status: 'failed', message: 'Unit symbol "PC" was not found.' },
    { row: 5, sku: 'SALT', status: 'failed', message: 'Invalid selling price: with VAT it is too high' },
    { row: 2, sku: 'TEA', status: 'created', message: 'Imported successfully.' },
    { row: 3, sku: 'MATE', status: 'created', message: 'Imported successfully.' },
  ])
  // The file gives prices before VAT and the shop stores shelf prices: 15.00 plus 15% is 17.25.
  // The first barcode of the cell becomes the primary one.
  expect(await scan(shop, '6292')).toMatchObject({
    name: 'Tea',
    nameAr: 'شاي',
    purchasePrice: 4,
    sellingPrice: 17.25,
    category: { name: 'Drinks' },
    brand: { name: 'Leaf' },
    maxStock: 100,
    quantityOnHand: 12,
    barcodes: [{ barcode: '6291', isPrimary: true }, { barcode: '6292' }],
  })
  // Two rows name Drinks, but the category is created once and shared.
  expect(await shop.request('categories:list', {})).toMatchObject([{ name: 'Drinks', productCount: 2 }])
  // 12 pieces at 400 cents make 4800. MATE has a blank stock and leaves no movement.
  expect(
    shop.db.all(
      sql`SELECT "quantityDelta", "unitCostCents", "valueCents", "referenceType" FROM "InventoryMovement"`,
    ),
  ).toEqual([
    { quantityDelta: 12, unitCostCents: 400, valueCents: 4800, referenceType: 'ProductInitialStock' },
  ])
  // toMatchObject still checks an array's length, so {} stands for exactly one other entry,
  // whatever it holds.
  expect(await shop.request('audit:list', {})).toMatchObject({
    items: [{ action: 'product.import', newValue: { created: 2, failed: 2 } }, {}],
  })
})

// A taken barcode doesn't stop a row by default: the product is created or updated without it.
// With the barcode mode update, a known SKU fails and a new one is skipped.
test.each([
  ['TEA', '777', {}, 'skipped', 'SKU already exists — skipped.'],
  ['TEA', '777', { duplicateSkuMode: 'fail' }, 'failed', 'SKU already exists.'],
  ['TEA', 'MILK-1', update, 'updated', 'Existing product updated.'],
  [
    'TEA',
    'MILK-1',
    { ...update, duplicateBarcodeMode: 'update' },
    'failed',
    'Barcode MILK-1 already assigned.',
  ],
  ['NEW', 'MILK-1', {}, 'created', 'Imported successfully.'],
  ['NEW', 'MILK-1', { duplicateBarcodeMode: 'fail' }, 'failed', 'Barcode MILK-1 already assigned.'],
  ['NEW', 'MILK-1', { duplicateBarcodeMode: 'update' }, 'skipped', 'Duplicate barcode — skipped.'],
] as const)(
  'the row of %s with the barcode %s under %j is %s',
  async (sku, barcode, modes, status, message) => {
    const shop = await openTestShop()
    await importLines(shop, [`${COLUMNS},barcode`, 'TEA,Tea,pc,1,2,TEA-1', 'MILK,Milk,pc,1,2,MILK-1'])
    const { rows } = await importLines(shop, [`${COLUMNS},barcode`, `${sku},Other,pc,1,2,${barcode}`], modes)
    expect(rows).toMatchObject([{ row: 2, sku, status, message }])
    // no product loses its barcode
    expect(await barcodesOf(shop, 'TEA-1')).toEqual(['TEA-1'])
    expect(await barcodesOf(shop, 'MILK-1')).toEqual(['MILK-1'])
  },
)

test('an update keeps what has no column, and clears what is blank', async () => {
  const shop = await openTestShop()
  await importLines(shop, [
    `${COLUMNS},barcode,supplier,minStock,maxStock,initialStock,isActive,category`,
    'TEA,Tea,pc,4,15,111|222,Farm,5,50,20,true,Drinks',
  ])
  // Supplier and maxStock are present but blank, so they are cleared; minStock, category and
  // barcode have no column and stay. The stock of 0 is ignored without replaceStock, so 20 remain.
  await importLines(shop, [`${COLUMNS},supplier,maxStock,initialStock`, 'TEA,Green tea,pc,4,15,,,0'], update)
  const tea = await scan(shop, '111')
  expect(tea).toMatchObject({
    name: 'Green tea',
    minStock: 5,
    quantityOnHand: 20,
    category: { name: 'Drinks' },
  })
  expect(tea).toMatchObject({ supplierName: null, maxStock: null, barcodes: [{}, {}] })

  const counted = { ...update, replaceStock: true }
  // A single code takes the place of the primary 111 and leaves 222 alone.
  await importLines(shop, [`${COLUMNS},initialStock,barcode`, 'TEA,Tea,pc,4,15,12,333'], counted)
  expect(await scan(shop, '222')).toMatchObject({ quantityOnHand: 12 })
  expect(await barcodesOf(shop, '333')).toEqual(['333', '222'])
  // The first movement is the initial stock of 20. Counting 12 adds the difference, 12 - 20 = -8,
  // and doesn't rewrite the old movement.
  expect(
    shop.db.all(
      sql`SELECT "quantityDelta" AS "delta", "referenceType" AS "type" FROM "InventoryMovement" WHERE "seq" > 1`,
    ),
  ).toEqual([{ delta: -8, type: 'ProductStockImport' }])

  // Two codes in the cell replace the whole list, unlike the single code above; a blank cell,
  // further down, removes them all.
  await importLines(shop, [`${COLUMNS},barcode`, 'TEA,Tea,pc,4,15,555|444'], update)
  expect(await barcodesOf(shop, '444')).toEqual(['555', '444'])
  await importLines(shop, [`${COLUMNS},barcode`, 'TEA,Tea,pc,4,15,'], update)
  expect(await scan(shop, '555')).toBeNull()
})

test("the planner's statistics from a one-row trial don't last through a long import", async () => {
  const shop = await openTestShop()
  // Leaves tables with a single row behind, the state in which statistics mislead SQLite once many
  // rows follow.
  await importLines(shop, [COLUMNS, 'TRIAL,Trial,pc,1,2'])
  const rows = Array.from({ length: 300 }, (_, index) => ({
    sku: `P-${index}`,
    name: 'Tea',
    unit: 'pc',
    purchasePrice: '1',
    sellingPrice: '2',
  }))
  // The stat column is text that begins with the number of rows, and the cast reads just those
  // leading digits.
  const selectKnownRows = sql`SELECT max(CAST("stat" AS INTEGER)) AS "rows" FROM sqlite_stat1 WHERE "tbl" = 'StockBalance'`
  let knownRows = 0
  // Read at each progress report, so the value that remains is from the last report, after the
  // second batch of 50 rows has been analysed.
  await shop.router.request('products:import-execute', { rows }, () => {
    knownRows = shop.db.get<{ rows: number }>(selectKnownRows).rows
  })
  expect(knownRows).toBeGreaterThan(1)
})

test('a long import reports progress, and other requests are answered meanwhile', async () => {
  const shop = await openTestShop()
  // The unit is missing where i ends in 07, seven times in 620 rows, so 613 can be created. With
  // the headers, i = 7 is row 9 and i = 607 is row 609.
  const rows = Array.from({ length: 620 }, (_, i) => ({
    sku: `S${i}`,
    name: 'Thing',
    unit: i % 100 === 7 ? '' : 'pc',
    purchasePrice: '1',
    sellingPrice: '2',
    category: 'New',
  }))
  const reached: number[] = []
  let isDone = false
  // Not awaited here: the import must still be running when the next request is sent.
  const running = shop.router
    .request('products:import-execute', { rows }, (channel, progress) => {
      expect(channel).toBe('products:import-progress')
      reached.push((progress as ProductImportProgress).processed)
    })
    .finally(() => {
      isDone = true
    })
  await new Promise(resolve => setTimeout(resolve, 1))
  expect(await shop.request('units:list', {})).toHaveLength(4)
  // Holds only if the import gives way between its slices. One that kept the thread until its end
  // would let the units wait.
  expect(isDone).toBe(false)

  const result = (await running) as ProductImportExecuteResult
  expect(result).toMatchObject({ processed: 620, total: 620, created: 613, failed: 7 })
  expect(result.rows).toHaveLength(500)
  // The seven failed rows come first, then the good ones from row 2 on, up to 500 in all.
  expect(result.rows.slice(0, 8).map(({ row }) => row)).toEqual([9, 109, 209, 309, 409, 509, 609, 2])
  expect(result.rows[6]).toMatchObject({
    row: 609,
    sku: 'S607',
    status: 'failed',
    message: 'Missing required field: unit',
  })
  // One report for every 50 rows, one after each batch of 250 and one at the end. So 250 and 500
  // come twice, and 620 comes from the last batch and from the end.
  expect(reached).toEqual([50, 100, 150, 200, 250, 250, 300, 350, 400, 450, 500, 500, 550, 600, 620, 620])
  expect(await shop.request('categories:list', {})).toMatchObject([{ name: 'New', productCount: 613 }])
})

test('a file without rows is refused', async () => {
  const shop = await openTestShop()
  await expect(shop.request('products:import-execute', { file: csvFile([COLUMNS]) })).rejects.toMatchObject({
    code: 'VALIDATION_FAILED',
    message: 'No import rows were found.',
  })
})

/** Every record that an import could touch. */
const recordsOf = ({ db }: Shop) =>
  Object.fromEntries(
    ['Product', 'ProductBarcode', 'StockBalance', 'InventoryMovement', 'Category', 'Brand', 'SyncEvent'].map(
      table => [table, db.all<Record<string, unknown>>(sql`SELECT * FROM ${sql.identifier(table)}`)],
    ),
  )

// Name can be edited in either of two columns. The price is edited before VAT: 9 plus 15% is
// 10.35, stored as 1035 cents.
test.each([
  ['xlsx', 'name', 'Green tea', { name: 'Green tea' }],
  ['csv', 'nameEn', 'Green tea', { name: 'Green tea' }],
  ['xlsx', 'sellingPrice', 9, { sellingPriceCents: 1035 }],
  ['csv', 'description', '', { description: null }],
] as const)('of an exported %s file only the edited %s changes', async (format, field, text, change) => {
  const shop = await openTestShop()
  const [unit] = await shop.request('units:list', {})
  const common = { unitId: unit?.id, purchasePrice: 1.05, sellingPrice: 10, initialStock: 7 }
  // Values that a spreadsheet could change on the way: a leading equals sign, quotes, a comma, a
  // line break and, below, barcodes with leading zeros whose primary one isn't first.
  const tea = { sku: 'TEA', name: '=Tea "5"', nameAr: 'شاي', description: 'First, line\nsecond line' }
  const barcodes = ['0012', '0011', '0013'].map((barcode, i) => ({ barcode, isPrimary: i === 1 }))
  await shop.request('products:create', { ...common, ...tea, barcodes, minStock: 3, supplierName: "-'Farm" })
  const flour = {
    sku: 'FLOUR',
    name: 'Flour',
    purchasePrice: undefined,
    taxCategory: 'Z',
    itemKind: 'supply',
    isActive: false,
  }
  await shop.request('products:create', { ...common, ...flour, description: 'Kept in\ntwo lines' })

  const { fileName, mimeType, dataBase64 } = await shop.request('products:export', { format })
  const bytes = Buffer.from(dataBase64, 'base64')
  // With raw, the CSV cells stay text; otherwise 0012 would be read as the number 12.
  const workbook = format === 'csv' ? read(bytes.toString(), { type: 'string', raw: true }) : read(bytes)
  const sheet = Object.values(workbook.Sheets)[0] ?? {}
  const column = utils.sheet_to_json<string[]>(sheet, { header: 1 })[0]?.indexOf(field) ?? -1
  // Rows count from 0 here, so r: 2 is the second product. Products are exported by SKU, which
  // puts TEA after FLOUR.
  utils.sheet_add_aoa(sheet, [[text]], { origin: { r: 2, c: column } })
  const edited = write(workbook, { type: 'base64', bookType: format })

  const before = recordsOf(shop)
  const file = { fileName, mimeType, dataBase64: edited }
  const { updated } = await shop.request('products:import-execute', { file, duplicateSkuMode: 'update' })
  // Both rows count as updated, yet the records below show that FLOUR stayed as it was: one new
  // sync event, and a new updatedAt for TEA alone.
  expect(updated).toBe(2)
  expect(recordsOf(shop)).toEqual({
    ...before,
    Product: before.Product?.map(product =>
      product.sku === 'TEA' ? { ...product, ...change, updatedAt: expect.any(String) } : product,
    ),
    SyncEvent: [...(before.SyncEvent ?? []), expect.objectContaining({ operation: 'updated' })],
  })
})

test("what was sold since an export stays sold, unless the user chooses the file's stock", async () => {
  const shop = await openTestShop()
  await startShift(shop)
  const tea = await createProduct(shop, { sku: 'TEA', sellingPrice: 5, initialStock: 30 })
  const oversold = await createProduct(shop, { sku: 'WATER', sellingPrice: 5 })
  // Sold without any stock, so the export holds -2, and the import has to accept that number.
  await sell(shop, [{ productId: oversold, quantity: 2 }])
  const { fileName, mimeType, dataBase64 } = await shop.request('products:export', { format: 'csv' })
  // Sold after the export: the file still says 30 while the shop has 22.
  await sell(shop, [{ productId: tea, quantity: 8 }])

  const stockAfter = async (choices: object) => {
    const file = { fileName, mimeType, dataBase64 }
    const preview = await shop.request('products:import-preview', { ...file, ...update, ...choices })
    expect(preview).toMatchObject({ totalRows: 2, errorRows: 0 })
    const mapping = preview.suggestedMapping
    const imported = await shop.request('products:import-execute', { file, mapping, ...update, ...choices })
    expect(imported).toMatchObject({ updated: 2, failed: 0 })
    return [preview.changedStockRows, balanceOf(shop.db, tea), balanceOf(shop.db, oversold)]
  }
  // The order matters, as both calls use one shop. The first leaves 22 in place; the second sets
  // 30 and counts one changed stock, since WATER already has the file's -2.
  expect(await stockAfter({})).toEqual([0, 22, -2])
  expect(await stockAfter({ replaceStock: true })).toEqual([1, 30, -2])
})

test('an export holds the products that were asked for', async () => {
  const shop = await openTestShop()
  await importLines(shop, [
    `${COLUMNS},minStock,initialStock,isActive,brand`,
    'B-2,Tea 100%,pc,1,2,5,5,,Leaf',
    'B-1,Mate,pc,1,2,5,6,no,Leaf',
    'A-1,Tea,pc,1,2,0,1,,',
  ])
  const [brand] = await shop.request('brands:list', {})
  const skusOf = async (query: object) => {
    const file = await shop.request('products:export', { format: 'csv', ...query })
    // Splitting at line breaks works because no cell here contains one. The rowCount check also
    // shows that the file doesn't end with an empty line.
    const [, ...lines] = Buffer.from(file.dataBase64, 'base64').toString().split('\n')
    expect(file).toMatchObject({ rowCount: lines.length, mimeType: 'text/csv' })
    return lines.map(line => line.split(',')[0])
  }
  expect(await skusOf({})).toEqual(['A-1', 'B-1', 'B-2'])
  // The percent sign is searched for as a character. As a wildcard it would find all three
  // products.
  expect(await skusOf({ search: '%' })).toEqual(['B-2'])
  expect(await skusOf({ status: 'disabled' })).toEqual(['B-1'])
  expect(await skusOf({ status: 'active', brandId: brand?.id })).toEqual(['B-2'])
  // Low includes the minimum itself: B-2 has 5 of 5. B-1 has 6 of 5, and A-1 has 1 with a minimum
  // of 0.
  expect(await skusOf({ lowStockOnly: true })).toEqual(['B-2'])
})

test('the template can be imported as it is', async () => {
  const shop = await openTestShop()
  const template = await shop.openBrowser().request('products:import-template', null)
  expect(template).toMatchObject({ fileName: 'product-import-template.xlsx', rowCount: 1 })
  // The answer is sent back unchanged as the input, so its file name, type and data must be what a
  // preview accepts.
  const { rows } = await shop.request('products:import-preview', template)
  expect(rows).toMatchObject([{ status: 'valid', values: { nameAr: 'منتج تجريبي', initialStock: '50' } }])
})
