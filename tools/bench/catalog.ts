import { type SQL, sql } from 'drizzle-orm'
import { SQLiteSyncDialect } from 'drizzle-orm/sqlite-core'
import type { ProductImportExecuteResult } from '#contract/product-import.ts'
import { SELECT_PRODUCTS } from '#main/catalog/products/product-row.ts'
import { selectCount, selectPage } from '#main/catalog/products/product-search.ts'
import { openBenchShop, timesOf } from './bench-shop.ts'
import { type Figure, median } from './figure.ts'
import { productName, seedProducts } from './sample-products.ts'

const PRODUCTS = 50_000
const IMPORTED = 40_000
const ROUNDS = 500

type BenchShop = Awaited<ReturnType<typeof openBenchShop>>

const CATALOG = { status: 'all', itemKind: 'all', categoryId: null, brandId: null } as const
/** Products that a search may find before its page is looked for in another way. */
const FEW = 1000
const BY_NAME = { sortBy: 'name', sortDirection: 'asc', page: 1, pageSize: 50 } as const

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
  const codeOf = (round: number) => barcodes[(round * 7919) % barcodes.length] as string
  const bare = bareQuery(
    shop,
    round => sql`${SELECT_PRODUCTS} WHERE "Product"."id" = (
      SELECT "productId" FROM "ProductBarcode" WHERE "barcode" = ${codeOf(round)}
    )`,
  )
  return compare('a scan among 50,000 products', 3, {
    request: round => shop.request('products:find-by-barcode', codeOf(round)),
    bare,
  })
}

async function measureSearch(shop: BenchShop): Promise<Figure> {
  const queryOf = (round: number) => ({
    ...CATALOG,
    ...BY_NAME,
    search: productName(round).slice(0, 3).toLowerCase(),
  })
  const page = bareQuery(shop, round => selectPage(queryOf(round), FEW))
  const count = bareQuery(shop, round => selectCount(queryOf(round)))
  return compare('a page of the products that three letters find', 3, {
    request: round => shop.request('products:list', queryOf(round)),
    bare: round => [page(round), count(round)],
  })
}

/** The statement that the request runs, prepared once and without any of our code around it. */
function bareQuery({ bare }: BenchShop, queryOf: (round: number) => SQL): (round: number) => unknown {
  const dialect = new SQLiteSyncDialect()
  const queries = Array.from({ length: 2 * ROUNDS }, (_, round) => dialect.sqlToQuery(queryOf(round)))
  const statement = bare.prepare(queries[0]?.sql ?? '')
  return round => statement.all(...((queries[round]?.params ?? []) as string[]))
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
      name: `importing ${IMPORTED} rows while a till scans`,
      measured: IMPORTED / seconds,
      unit: 'rows a second',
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
