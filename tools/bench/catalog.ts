/*
 * Measures the daily work on a catalogue of 50,000 products through the shop's requests, mostly
 * beside the statements that they come down to. All measurements share one shop and run in turn.
 * Scan and search come first, as creation adds products of its own and would change what they
 * read. The import comes last and gets the barcodes of the seeded products.
 */
import { type SQL, sql } from 'drizzle-orm'
import { SQLiteSyncDialect } from 'drizzle-orm/sqlite-core'
import { SELECT_PRODUCTS } from '#main/catalog/products/product-row.ts'
import { type BenchShop, openBenchShop } from './bench-shop.ts'
import { compare, ROUNDS } from './compare.ts'
import type { Figure } from './figure.ts'
import { measureImport } from './import.ts'
import { productName, seedProducts } from './sample-products.ts'

const PRODUCTS = 50_000
const FIRST_PAGE = {
  status: 'all',
  itemKind: 'all',
  categoryId: null,
  brandId: null,
  sortBy: 'name',
  sortDirection: 'asc',
  page: 1,
  pageSize: 50,
} as const

/** Finding, creating and importing products in a shop that has tens of thousands. */
export async function measureCatalog(): Promise<Figure[]> {
  const shop = await openBenchShop()
  try {
    const barcodes = seedProducts(shop.db, PRODUCTS)
    // Lets SQLite refresh its planner statistics, which would otherwise not know of the rows just
    // seeded.
    shop.db.execute('PRAGMA optimize')
    const figures = [
      await measureScan(shop, barcodes),
      await measureSearch(shop),
      await measureCreation(shop),
    ]
    return [...figures, ...(await measureImport(shop, barcodes))]
  } finally {
    await shop.close()
  }
}

async function measureScan(shop: BenchShop, barcodes: readonly string[]): Promise<Figure> {
  // Steps through the barcodes in big strides, so that neighbouring rounds do not read
  // neighbouring rows. With 50,000 barcodes, round 7 takes 55,433 % 50,000 = 5,433. As 7919 shares
  // no factor with 50,000, no barcode comes twice within the 1,000 rounds. Request and baseline
  // look up the same one.
  const codeOf = (round: number) => barcodes[(round * 7919) % barcodes.length] as string
  const bare = bareQuery(
    shop,
    round => sql`${SELECT_PRODUCTS} WHERE "Product"."id" = (
      SELECT "productId" FROM "ProductBarcode" WHERE "barcode" = ${codeOf(round)}
    )`,
  )
  return compare('a scan among 50,000 products', {
    aim: 3,
    request: round => shop.request('products:find-by-barcode', codeOf(round)),
    bare,
  })
}

/** An aim in milliseconds: held against its own queries, a search that reads every product would pass. */
async function measureSearch(shop: BenchShop): Promise<Figure> {
  // The first three letters of a seeded product's name, so that each search finds at least that
  // product.
  const term = (round: number) => productName(round).slice(0, 3).toLowerCase()
  // The quoted term with a star matches words that begin with it. The limit equals the page size,
  // but nothing is sorted, which is why the baseline is less work than the request.
  const bare = bareQuery(
    shop,
    round => sql`${SELECT_PRODUCTS} WHERE "Product"."seq" IN (
      SELECT "rowid" FROM "ProductWord" WHERE "ProductWord" MATCH ${`"${term(round)}" *`} LIMIT 50
    )`,
  )
  return compare('a page of the products that three letters find', {
    aimMs: 5,
    request: round => shop.request('products:list', { ...FIRST_PAGE, search: term(round) }),
    bare,
    reference: 'reading 50 of them unsorted',
  })
}

/** The statement that the request runs, prepared once and without any of our code around it. */
function bareQuery({ bare }: BenchShop, queryOf: (round: number) => SQL): (round: number) => unknown {
  const dialect = new SQLiteSyncDialect()
  // Rendered before the timing, one for each round that `compare` runs: 500 to warm up and 500
  // that count. A comparison with more rounds would find no parameters here.
  const queries = Array.from({ length: 2 * ROUNDS }, (_, round) => dialect.sqlToQuery(queryOf(round)))
  // Only the first query's text is prepared; later rounds just bind their own parameters. So
  // `queryOf` has to give the same SQL every round, with nothing but the values differing.
  const statement = bare.prepare(queries[0]?.sql ?? '')
  return round => statement.all(...((queries[round]?.params ?? []) as string[]))
}

async function measureCreation(shop: BenchShop): Promise<Figure> {
  const { unitId } = shop.db.get<{ unitId: string }>(sql`SELECT "id" AS "unitId" FROM "Unit" LIMIT 1`)
  // `?1` serves as id, SKU and name alike, so one unique text per round is enough to meet any
  // unique column.
  const insertProduct = shop.bare.prepare(`INSERT INTO "Product"
    ("id", "sku", "name", "unitId", "purchasePriceCents", "sellingPriceCents", "taxRateBps", "createdAt", "updatedAt")
    VALUES (?1, ?1, ?1, ?2, 100, 200, 1500, ?3, ?3)`)
  const insertBarcode = shop.bare.prepare(
    `INSERT INTO "ProductBarcode" ("id", "productId", "barcode", "isPrimary") VALUES (?1, ?1, ?1, 1)`,
  )
  const insertBalance = shop.bare.prepare(`INSERT INTO "StockBalance" ("id", "productId") VALUES (?1, ?1)`)
  const now = new Date().toISOString()
  return compare('creating a product', {
    request: round =>
      shop.request('products:create', {
        sku: `NEW-${round}`,
        name: `New product ${round}`,
        unitId,
        purchasePrice: 1,
        sellingPrice: 2,
        barcodes: [{ barcode: `NEW-${round}`, isPrimary: true }],
      }),
    bare(round) {
      const id = `BARE-${round}`
      // One transaction around the three inserts, so that the baseline pays for one commit and not
      // for three.
      shop.bare.exec('BEGIN IMMEDIATE')
      insertProduct.run(id, unitId, now)
      insertBarcode.run(id)
      insertBalance.run(id)
      shop.bare.exec('COMMIT')
    },
  })
}
