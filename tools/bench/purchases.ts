/*
 * Measures buying, and listing purchases, against a long history. One real purchase is made
 * through the application's channel and serves as the model: its rows are copied straight into the
 * tables to form the past, and it is also the pattern for the bare SQL that real purchases are
 * compared with. The lists are timed over that past. The measurements share one shop and each
 * purchase stays in it, so their order affects what the later ones see.
 */
import { randomUUIDv7 as newId, randomUUID } from 'node:crypto'
import { sql } from 'drizzle-orm'
import type { PurchaseCompleteResult } from '#contract/purchases.ts'
import { refreshStatistics } from '#main/runtime/index.ts'
import { pick, randomNumbers } from '#main/testing/random-numbers.ts'
import { REGISTERED_PROFILE } from '#main/testing/test-purchase.ts'
import { barePurchase } from './bare-purchase.ts'
import { type BenchShop, openBenchShop } from './bench-shop.ts'
import { compare, timesOf } from './compare.ts'
import { type Figure, median } from './figure.ts'
import { rowCopier } from './row-copier.ts'

const LINES = 100
/**
 * At one purchase an hour, 50,000 reach back about 5.7 years.
 */
const PAST = { suppliers: 200, purchases: 50_000, linesEach: 10 }
const HOUR_MS = 3_600_000

/** Buying, and finding purchases, in a copy of the big shop that has bought for years. */
export async function measurePurchases(bigShopFile: string): Promise<Figure[]> {
  const shop = await openBenchShop(bigShopFile)
  try {
    const buyer = await openBuyer(shop)
    const model = await buyer.buy(LINES)
    addPastPurchases(shop, model.id, buyer)
    const writeBare = barePurchase(shop, model)
    // Comes before the comparison, whose purchases of 100 lines would otherwise crowd into the
    // list beside the copies of ten lines.
    const ordinaryPages = await measureQueries(shop, model.supplier.id)
    const purchase = await compare('a purchase of 100 lines in the big shop', {
      aim: 4,
      rounds: 50,
      request: () => buyer.buy(LINES),
      bare: () => writeBare(buyer.nextProducts(LINES)),
    })
    // Taken after the comparison has added its purchases of 100 lines, and before the next step
    // adds those of 500.
    const longPage = await timeOf(shop, 'a page of purchases of 100 lines each', 'purchases:list', {})
    const largest = median(await timesOf(() => buyer.buy(500), 0, 5))
    return [
      purchase,
      { name: 'a purchase of 500 lines', measured: largest, unit: 'ms' },
      ...ordinaryPages,
      longPage,
    ]
  } finally {
    await shop.close()
  }
}

type Buyer = Awaited<ReturnType<typeof openBuyer>>

/** Creates the suppliers. The products of each purchase are drawn evenly from the whole catalog. */
async function openBuyer(shop: BenchShop) {
  const supplierIds: string[] = []
  for (let count = 0; count < PAST.suppliers; count++) {
    const card = { name: `مؤسسة التوريد ${count}`, profile: REGISTERED_PROFILE }
    supplierIds.push((await shop.request<{ id: string }>('suppliers:create', card)).id)
  }
  const products = shop.db.all<{ id: string }>(sql`SELECT "id" FROM "Product" ORDER BY "seq"`)
  // `nextProducts` and `nextSupplier` draw from this one generator, so an extra call to either
  // changes what the other draws next.
  const random = randomNumbers(16)
  // Draws are independent, so a product can appear twice in the same purchase.
  const nextProducts = (lines: number) => Array.from({ length: lines }, () => pick(random, products).id)

  let count = 0
  async function buy(lines: number) {
    const line = { quantity: 12, unitPrice: 4.35, vatRecoveryBps: 10_000, expiresAt: '2099-01-31' }
    // Each purchase has its own request key and supplier invoice number (GV-1, GV-2 and so on),
    // but they all go to the first supplier. The past ones are spread over all 200.
    const { purchase } = await shop.request<PurchaseCompleteResult>('purchases:complete', {
      requestKey: randomUUID(),
      supplierId: supplierIds[0],
      supplierInvoiceNumber: `GV-${++count}`,
      lines: nextProducts(lines).map(productId => ({ ...line, productId })),
      purchaseDiscount: 25,
      additionalCost: 80,
      payments: [{ method: 'cash', amount: 100 }],
    })
    return purchase
  }
  return { nextSupplier: () => pick(random, supplierIds), nextProducts, buy }
}

/** Copies of the model, one for each past hour, with lines and a payment but without their stock. */
function addPastPurchases({ bare, db }: BenchShop, modelId: string, buyer: Buyer): void {
  const copier = rowCopier(bare, modelId)
  // The copier puts these columns first, in this order, so the values passed to `purchase` below
  // must follow it. Columns not named here keep the model's values.
  const purchase = copier(
    'Purchase',
    'id = ?',
    ...[
      'id',
      'requestKey',
      'supplierId',
      'invoiceNumber',
      'supplierInvoiceNumber',
      'completedAt',
      'createdAt',
    ],
  )
  // The copier reads a single row, so one of the model's 100 lines is the template for every past
  // line; only its ids and product change.
  const line = copier('PurchaseLineItem', 'purchaseId = ?', 'id', 'purchaseId', 'productId')
  const payment = copier('SupplierPayment', 'purchaseId = ?', 'id', 'purchaseId', 'supplierId', 'createdAt')
  // The oldest copy is 50,000 hours old and the newest one hour, so they all lie before the model.
  const start = Date.now() - PAST.purchases * HOUR_MS
  // One transaction for 600,000 inserts (a purchase, a payment and ten lines, 50,000 times), which
  // would otherwise each be committed alone.
  bare.exec('BEGIN IMMEDIATE')
  for (let count = 0; count < PAST.purchases; count++) {
    const [id, supplierId] = [newId(), buyer.nextSupplier()]
    // Padded to six digits: count 12345 becomes OLD-012345, which gives the search for 12345
    // something to find.
    const number = `OLD-${String(count).padStart(6, '0')}`
    const time = new Date(start + count * HOUR_MS).toISOString()
    // The purchase goes in before the payment and lines that refer to its id.
    purchase(id, randomUUID(), supplierId, number, number, time, time)
    payment(newId(), id, supplierId, time)
    for (const productId of buyer.nextProducts(PAST.linesEach)) line(newId(), id, productId)
  }
  // The checkpoint moves the log into the database file and empties it, so that the measurements
  // don't begin with this backlog.
  bare.exec('COMMIT; PRAGMA wal_checkpoint(TRUNCATE)')
  refreshStatistics(db)
}

/**
 * The supplier passed in is the model's, so that query finds the purchases made by `buy` as well
 * as that supplier's share of the copies.
 */
async function measureQueries(shop: BenchShop, supplierId: string): Promise<Figure[]> {
  const queries = {
    '': {},
    ', page 2,000': { page: 2000 },
    ', of one supplier': { supplierId },
    ', searching a number': { search: '12345' },
    ", searching every supplier's name": { search: 'التوريد' },
    ', searching in vain': { search: 'nothing' },
  }
  const figures: Figure[] = []
  for (const [detail, query] of Object.entries(queries))
    figures.push(await timeOf(shop, `a page of 50,000 purchases${detail}`, 'purchases:list', query))
  return [...figures, await timeOf(shop, 'their headline figures', 'purchases:report')]
}

async function timeOf(shop: BenchShop, name: string, channel: string, payload?: unknown): Promise<Figure> {
  // An odd number of rounds, so the median is one of the measured times.
  const times = await timesOf(() => shop.request(channel, payload), 0, 21)
  return { name, measured: median(times), unit: 'ms', aim: { value: 50 } }
}
