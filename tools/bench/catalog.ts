import { sql } from 'drizzle-orm'
import type { ProductImportExecuteResult } from '#contract/product-import.ts'
import { openBenchShop, timesOf } from './bench-shop.ts'
import { type Figure, median } from './figure.ts'
import { productName, seedProducts } from './sample-products.ts'

const PRODUCTS = 50_000
const IMPORTED = 40_000
const ROUNDS = 500

type BenchShop = Awaited<ReturnType<typeof openBenchShop>>

/** What a product list shows of each product, asked for without any of our code. */
const SUMMARY = `SELECT "product"."id", "sku", "product"."name", "nameAr", "supplierName", "description",
    "purchasePriceCents", "sellingPriceCents", "taxRateBps", "minStock", "maxStock", "trackExpiry",
    "product"."isActive", "taxCategory", "taxExemptionCode", "itemKind", "imageMimeType",
    "product"."createdAt", "product"."updatedAt", "categoryId", "Category"."name", "brandId", "Brand"."name",
    "unitId", "Unit"."name", "Unit"."symbol", "quantityOnHand",
    (SELECT "expiresAt" FROM "ProductBatch" WHERE "productId" = "product"."id" AND "quantityOnHand" > 0
      ORDER BY "expiresAt" LIMIT 1),
    (SELECT json_group_array(json_array("id", "barcode", "isPrimary")) FROM "ProductBarcode"
      WHERE "productId" = "product"."id"),
    (SELECT json_group_array(json_array("id", "key", "label", "priceCents")) FROM "ProductPriceLevel"
      WHERE "productId" = "product"."id")
  FROM "Product" AS "product"
  JOIN "Unit" ON "Unit"."id" = "unitId"
  LEFT JOIN "Category" ON "Category"."id" = "categoryId"
  LEFT JOIN "Brand" ON "Brand"."id" = "brandId"
  LEFT JOIN "StockBalance" ON "StockBalance"."productId" = "product"."id"`
/** Begins with three letters: a name in either language, a SKU or a barcode. */
const MATCHES = `"product"."seq" IN (
    SELECT "seq" FROM "Product" WHERE "name" >= ?1 COLLATE NOCASE AND "name" < ?2 COLLATE NOCASE
    UNION SELECT "seq" FROM "Product" WHERE "nameAr" >= ?1 COLLATE NOCASE AND "nameAr" < ?2 COLLATE NOCASE
    UNION SELECT "seq" FROM "Product" WHERE "sku" >= ?1 COLLATE NOCASE AND "sku" < ?2 COLLATE NOCASE
    UNION SELECT "owner"."seq" FROM "ProductBarcode" JOIN "Product" AS "owner" ON "owner"."id" = "productId"
      WHERE "barcode" >= ?1 AND "barcode" < ?2)`

/** Finding, creating and importing products in a shop that has tens of thousands. */
export async function measureCatalog(): Promise<Figure[]> {
  const shop = await openBenchShop()
  try {
    const barcodes = seedProducts(shop.db, PRODUCTS)
    shop.db.execute('PRAGMA optimize')
    const figures = [
      await measureScan(shop, barcodes),
      await measureSearch(shop),
      await measureCreation(shop),
    ]
    return [...figures, ...(await measureImport(shop, barcodes))]
  } finally {
    shop.close()
  }
}

async function measureScan(shop: BenchShop, barcodes: readonly string[]): Promise<Figure> {
  const bare = shop.bare.prepare(
    `${SUMMARY} WHERE "product"."id" = (SELECT "productId" FROM "ProductBarcode" WHERE "barcode" = ?)`,
  )
  const codeOf = (round: number) => barcodes[(round * 7919) % barcodes.length] as string
  return compare('a scan among 50,000 products', 3, {
    request: round => shop.request('products:find-by-barcode', codeOf(round)),
    bare: round => bare.get(codeOf(round)),
  })
}

async function measureSearch(shop: BenchShop): Promise<Figure> {
  const page = shop.bare.prepare(
    `${SUMMARY} WHERE ${MATCHES} ORDER BY "product"."name" COLLATE NOCASE, "product"."seq" LIMIT 50`,
  )
  const count = shop.bare.prepare(`SELECT count(*) FROM "Product" AS "product" WHERE ${MATCHES}`)
  const lettersOf = (round: number) => productName(round).slice(0, 3).toLowerCase()
  return compare('a page of the products that three letters find', 3, {
    request: round => shop.request('products:list', { search: lettersOf(round), pageSize: 50 }),
    bare(round) {
      const letters = lettersOf(round)
      return [page.all(letters, `${letters}\u{10ffff}`), count.get(letters, `${letters}\u{10ffff}`)]
    },
  })
}

async function measureCreation(shop: BenchShop): Promise<Figure> {
  const { unitId } = shop.db.get<{ unitId: string }>(sql`SELECT "id" AS "unitId" FROM "Unit" LIMIT 1`)
  const insertProduct = shop.bare.prepare(`INSERT INTO "Product"
    ("id", "sku", "name", "unitId", "purchasePriceCents", "sellingPriceCents", "taxRateBps", "createdAt", "updatedAt")
    VALUES (?1, ?1, ?1, ?2, 100, 200, 1500, ?3, ?3)`)
  const insertBarcode = shop.bare.prepare(
    `INSERT INTO "ProductBarcode" ("id", "productId", "barcode", "isPrimary") VALUES (?1, ?1, ?1, 1)`,
  )
  const insertBalance = shop.bare.prepare(`INSERT INTO "StockBalance" ("id", "productId") VALUES (?1, ?1)`)
  const now = new Date().toISOString()
  return compare('creating a product', undefined, {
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
      shop.bare.exec('BEGIN IMMEDIATE')
      insertProduct.run(id, unitId, now)
      insertBarcode.run(id)
      insertBalance.run(id)
      shop.bare.exec('COMMIT')
    },
  })
}

/** Brings in a file while the till goes on scanning. */
async function measureImport(shop: BenchShop, barcodes: readonly string[]): Promise<Figure[]> {
  const lines = Array.from(
    { length: IMPORTED },
    (_, i) => `IMPORT-${i},${productName(i)},pc,4.00,8.00,IMP${i},5,Category ${i % 40},Brand ${i % 60}`,
  )
  const header = 'sku,name,unit,purchasePrice,sellingPrice,barcode,initialStock,category,brand'
  const file = {
    fileName: 'import.csv',
    mimeType: 'text/csv',
    dataBase64: Buffer.from([header, ...lines].join('\n')).toString('base64'),
  }
  globalThis.gc?.()
  const memoryBefore = megabytes()
  let peak = memoryBefore
  let isRunning = true
  const waits: number[] = []
  const scans = (async () => {
    while (isRunning) {
      const due = performance.now() + 5
      await new Promise(resolve => setTimeout(resolve, 5))
      await shop.request('products:find-by-barcode', barcodes[waits.length % barcodes.length])
      waits.push(performance.now() - due)
      peak = Math.max(peak, megabytes())
    }
  })()
  const start = performance.now()
  const { created } = await shop.request<ProductImportExecuteResult>('products:import-execute', { file })
  const seconds = (performance.now() - start) / 1000
  isRunning = false
  await scans
  if (created !== IMPORTED) throw new Error(`Only ${created} of ${IMPORTED} rows were imported`)
  return [
    {
      name: `importing ${IMPORTED} rows, for each second`,
      measured: IMPORTED / seconds,
      against: seconds,
      reference: 'the seconds it took',
      unit: 'rows',
    },
    {
      name: 'memory at the peak of the import',
      measured: peak,
      against: memoryBefore,
      reference: 'before it',
      unit: 'MB',
    },
    {
      name: 'the longest wait of a scan during the import',
      measured: Math.max(...waits),
      against: median(waits),
      reference: 'the median wait',
      unit: 'ms',
      aim: { value: 100 },
    },
  ]
}

interface Compared {
  readonly request: (round: number) => unknown
  readonly bare: (round: number) => unknown
}

async function compare(
  name: string,
  ratio: number | undefined,
  { request, bare }: Compared,
): Promise<Figure> {
  // the first rounds run before the code is compiled
  await timesOf(ROUNDS, request)
  await timesOf(ROUNDS, bare)
  const requests = await timesOf(ROUNDS, round => request(round + ROUNDS))
  const queries = await timesOf(ROUNDS, round => bare(round + ROUNDS))
  return {
    name,
    measured: median(requests),
    against: median(queries),
    reference: 'the bare SQL',
    unit: 'ms',
    ...(ratio && { aim: { ratio } }),
  }
}

const megabytes = (): number => process.memoryUsage.rss() / 1024 ** 2
