/*
 * Tests how products are found: by the forms of a scanned code, by words, spelling variants and
 * barcodes in a list, and page by page. Most tests open a shop and go through its request
 * channels, so handlers, service, repository and index are covered together. One test starts from
 * a database file with older migrations instead, and the table of barcode forms calls its function
 * directly.
 */
import { cpSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { productListQuerySchema } from '#contract/products.ts'
import { applyBundledMigrations, openDatabase } from '#main/runtime/index.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { MIGRATIONS } from '#main/testing/test-database.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { barcodeLookupCandidates } from './barcode-lookup.ts'
import { ProductRepository } from './product-repository.ts'
import { insertProduct, NEW_PRODUCT } from './write-product.ts'

// The fourth code mixes Arabic-Indic digits with a Persian one, and both kinds become ASCII. A
// code of digits equals its own upper-case form, so that duplicate drops out, while 'ab-1' keeps
// both forms, the typed one first.
test.each([
  [' 123456789012 ', ['123456789012', '0123456789012']],
  ['0123456789012', ['0123456789012', '123456789012']],
  ['012345678901', ['012345678901', '0012345678901']],
  ['٦٢٩۱', ['6291']],
  ['ab-1', ['ab-1', 'AB-1']],
])('the code %j is looked for as %j', (code, forms) => {
  expect(barcodeLookupCandidates(code)).toEqual(forms)
})

test('a scan finds the active product of the first barcode candidate that matches', async () => {
  const shop = await openTestShop()
  const scan = async (code: string) => (await shop.request('products:find-by-barcode', code))?.sku
  const old = await createProduct(shop, { sku: 'old', barcodes: [{ barcode: '123456789012' }] })
  await createProduct(shop, { sku: 'new', barcodes: [{ barcode: '0123456789012' }, { barcode: 'AB-1' }] })
  expect(await scan('123456789012')).toBe('old')
  await shop.request('products:disable', old)
  // The 12-digit form still belongs to the disabled product, so the lookup goes on to the 13-digit
  // form, which the other product holds.
  expect(await scan('١٢٣٤٥٦٧٨٩٠١٢')).toBe('new')
  expect(await scan('ab-1')).toBe('new')
  // The service answers null for an unknown code; `?.sku` makes that undefined.
  expect(await scan('999')).toBeUndefined()
})

test('a list finds by the beginning of one word, by several words anywhere, and by barcode', async () => {
  const shop = await openTestShop()
  const product = (sku: string, name: string, nameAr: string, ...barcodes: string[]) =>
    createProduct(shop, { sku, name, nameAr, barcodes: barcodes.map(barcode => ({ barcode })) })
  await product('T-1', 'Green tea', 'شاي أخضر', '629100', 'Ab-77')
  await product('T_2', 'greenish 50% off', 'عرض')
  await product('MILK', 'Milk', 'حليب', '6291', 'x'.repeat(40))
  // A term of 4 to 32 letters, digits or hyphens must equal a barcode; a shorter or longer one
  // matches its beginning. So 629 finds two products, 6291 just MILK, and 62910 none, although
  // 629100 begins with it. The exact match heeds case ('AB-77' finds nothing), the prefix match
  // doesn't ('aB' finds Ab-77). '% o' and '_ o' show that wildcard characters are taken literally.
  const cases = {
    green: ['T-1', 'T_2'],
    GREEN: ['T-1', 'T_2'],
    tea: ['T-1'],
    ea: [],
    'n tea': ['T-1'],
    'H 50%': ['T_2'],
    '% o': ['T_2'],
    '_ o': [],
    T_: ['T_2'],
    't-': ['T-1'],
    شاي: ['T-1'],
    اخضر: ['T-1'],
    '٦٢٩١': ['MILK'],
    629: ['T-1', 'MILK'],
    6291: ['MILK'],
    62910: [],
    aB: ['T-1'],
    'Ab-77': ['T-1'],
    'AB-77': [],
    ['X'.repeat(33)]: ['MILK'],
    '%': [],
    '': ['T-1', 'T_2', 'MILK'],
  }
  // Object.entries puts the number-like keys first, whatever their place above; no case depends on
  // another.
  for (const [search, skus] of Object.entries(cases)) {
    const { items, total } = await shop.request('products:list', { search, sortBy: 'createdAt' })
    // The term stands on both sides so that a failure shows which search it was.
    expect([search, total, ...items.map(item => item.sku)]).toEqual([search, skus.length, ...skus])
  }
})

test('a search finds a name however it is spelled, wherever its word stands', async () => {
  const shop = await openTestShop()
  // The main name comes first, then the Arabic one; the main name may itself be Arabic.
  const names = {
    rice: ['Rice', 'أرز بسمتي'],
    coffee: ['قَهْوَة عربيـــة', null],
    croissant: ['Butter Croissant', 'كرواسون بالزبدة'],
    brulee: ['CRÈME BRÛLÉE', 'حلى'],
    cola: ['Coca-Cola 330 (Can)', 'كولا'],
    lemonade: ['Lemonade', 'عصير ليمون ونعناع'],
    tea: ['الشاي الأخضر', 'كيك'],
    dates: ['تمر عبد الله', null],
  }
  const skuOf: Record<string, string> = {}
  for (const [sku, [name, nameAr]] of Object.entries(names))
    skuOf[await createProduct(shop, { sku, name: name ?? '', nameAr: nameAr ?? undefined })] = sku
  // No match joins to '', which the table below uses for "not found"; a surplus match would show
  // up as a second SKU.
  const find = async (search: string) =>
    (await shop.request('products:list', { search })).items.map(({ sku }) => sku).join()
  // Among the cases are hamza and final-letter variants, vowel marks and stretched letters,
  // accents, the article in just the name or just the search, attached prefixes, and Persian and
  // Urdu letters. The last two terms start inside a word and so must find nothing.
  const cases = [
    ['ارز', 'rice'],
    ['إرز', 'rice'],
    ['قهوه', 'coffee'],
    ['عربية', 'coffee'],
    ['croissant', 'croissant'],
    ['زبده', 'croissant'],
    ['creme brulee', 'brulee'],
    ['brûlée', 'brulee'],
    ['حلي', 'brulee'],
    ['cola', 'cola'],
    ['coca-c', 'cola'],
    ['can', 'cola'],
    ['٣٣٠', 'cola'],
    ['نعناع', 'lemonade'],
    ['الأرز', 'rice'],
    ['القهوة', 'coffee'],
    ['القهوة العربية', 'coffee'],
    ['شاي', 'tea'],
    ['الشاي اخضر', 'tea'],
    ['کیک', 'tea'],
    ['قہوہ', 'coffee'],
    ['عبدالله', 'dates'],
    ['تمر عبد ا', 'dates'],
    ['مون', ''],
    ['roissant', ''],
  ]
  for (const [search = '', found] of cases) expect(await find(search), search).toBe(found)
})

test('the Arabic name that an older product has in its description is found', async () => {
  const shop = await openTestShop()
  await createProduct(shop, { sku: 'bread', name: 'Bread', description: 'Fresh | AR: خبز أبيض' })
  const found = async (search: string) => (await shop.request('products:list', { search })).total
  // Only the part of the description after "AR:" counts as a name, so 'fresh' finds nothing.
  expect([await found('خبز'), await found('خبز ابيض'), await found('fresh')]).toEqual([1, 1, 0])
})

test('what was most likely meant comes first: the product of that SKU, then names that begin with it', async () => {
  const shop = await openTestShop()
  for (const [sku, name] of [
    ['A-1', 'Green tea'],
    ['100', 'Milk'],
    ['A-3', 'Tea'],
    ['A-4', 'Dates 100 g'],
    ['1000', 'Butter 100 g'],
  ])
    await createProduct(shop, { sku, name })
  const find = async (query: object) =>
    (await shop.request('products:list', query)).items.map(({ sku }) => sku)
  // 'Tea' is the whole term, so it goes ahead of 'Green tea', which was created earlier and
  // precedes it in the alphabet.
  expect(await find({ search: 'tea' })).toEqual(['A-3', 'A-1'])
  // SKU 100 equals the term, SKU 1000 begins with it, and A-4 has it only further on in its name.
  expect(await find({ search: '100' })).toEqual(['100', '1000', 'A-4'])
  // Under another sort just the exact match stays in front; the others follow the SKU downwards,
  // A-4 before 1000.
  expect(await find({ search: '100', sortBy: 'sku', sortDirection: 'desc' })).toEqual(['100', 'A-4', '1000'])
})

test('a changed name or barcode is found, and the old one no longer', async () => {
  const shop = await openTestShop()
  const id = await createProduct(shop, { name: 'Tea', barcodes: [{ barcode: '77' + '1' }] })
  const product = await shop.request('products:get', id)
  const { category, brand, unit, ...fields } = product
  // An update takes the whole product, so the summary read above is passed back, with the unit as
  // an id and the name and barcode changed.
  await shop.request('products:update', {
    ...fields,
    productId: id,
    unitId: unit.id,
    name: 'Mocha',
    nameAr: 'موكا',
    nameEn: undefined,
    supplierName: undefined,
    description: undefined,
    barcodes: [{ barcode: '881' }],
  })
  const count = async (search: string) => (await shop.request('products:list', { search })).total
  // Terms of two digits match the beginning of a barcode, so '77' would still find 771 if the old
  // entry were left in the index.
  expect([
    await count('tea'),
    await count('77'),
    await count('mocha'),
    await count('موكا'),
    await count('88'),
  ]).toEqual([0, 0, 1, 1, 1])
})

test('the products of an older version are found after its update', () => {
  const [folder, file] = [temporaryFolder(), join(temporaryFolder(), 'shop.db')]
  // Names are compared as text, so only the migrations that sort before this one are copied, and
  // the file gets the older schema.
  for (const name of readdirSync(MIGRATIONS).filter(name => name < '20261227020000'))
    cpSync(join(MIGRATIONS, name), join(folder, name), { recursive: true })
  applyBundledMigrations(file, folder)
  using older = new DatabaseSync(file)
  older.exec(`
    INSERT INTO "Unit" VALUES (1, 'u', 'Piece', 'pc', 1, '', '');
    INSERT INTO "Product" ("seq", "id", "sku", "name", "description", "unitId", "purchasePriceCents",
      "sellingPriceCents", "taxRateBps", "createdAt", "updatedAt")
    VALUES (7, 'rice', 'R-1', 'Basmati Rice', 'AR: بسمتي', 'u', 0, 0, 1500, '', '');
    INSERT INTO "ProductBarcode" ("id", "productId", "barcode") VALUES ('b', 'rice', '62-A')`)
  // The product was stored before this second run, so the migrations themselves must make it
  // searchable.
  applyBundledMigrations(file, MIGRATIONS)

  const db = openDatabase(file)
  const found = (search: string) =>
    new ProductRepository(db).list(productListQuerySchema.parse({ search })).items.map(({ id }) => id)
  // The terms hit, in turn, the name, the Arabic name in the description with another final
  // letter, the SKU in lower case, and the beginning of the barcode.
  for (const search of ['rice', 'بسمتى', 'r-1', '62-']) expect(found(search), search).toEqual(['rice'])
  db.close()
})

test('the pages of any list hold each of its products once, in order', async () => {
  const { db, request } = await openTestShop()
  const { unitId } = db.get<{ unitId: string }>(sql`SELECT "id" AS "unitId" FROM "Unit" LIMIT 1`)
  // Three of four names differ only in case and prices repeat after 7 products, so the order
  // depends largely on how ties are broken. Of the 250 products 188 are teas, which gives pages of
  // 100, 88 and 0.
  const stored = Array.from({ length: 250 }, (_, index) => ({
    ...NEW_PRODUCT,
    unitId,
    sku: `sku-${index}`,
    name: ['tea', 'Tea', 'TEA', 'milk'][index % 4] ?? '',
    purchasePriceCents: 0,
    hasPurchasePrice: false,
    sellingPriceCents: index % 7,
    taxRateBps: 1500,
    isActive: index % 5 > 0,
  }))
  db.transaction(tx => {
    for (const product of stored) insertProduct(tx, product)
  })
  // Reads pages until one is empty. The SKUs gathered must then number `total`, and the callers
  // compare their order.
  const listed = async (query: object) => {
    const skus: string[] = []
    for (let page = 1; ; page++) {
      const { items, total } = await request('products:list', { ...query, page, pageSize: 100 })
      skus.push(...items.map(item => item.sku))
      if (items.length === 0) {
        expect(skus).toHaveLength(total)
        return skus
      }
    }
  }
  const teas = stored.filter(product => product.name !== 'milk')
  const skusOf = (products: typeof stored) => products.map(product => product.sku)

  expect(await listed({ search: 'te' })).toEqual(skusOf(teas))
  // A descending sort turns ties round as well, so the exact reverse is expected.
  expect(await listed({ search: 'te', status: 'disabled', sortDirection: 'desc' })).toEqual(
    skusOf(teas.filter(product => !product.isActive)).reverse(),
  )
  // toSorted is stable: products of equal price keep their order of insertion, as the query must
  // too.
  expect(await listed({ sortBy: 'sellingPrice' })).toEqual(
    skusOf(stored.toSorted((a, b) => a.sellingPriceCents - b.sellingPriceCents)),
  )
})
