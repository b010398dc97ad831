/*
 * Measures selling in two ways: a big shop against an empty one, and the application against bare
 * SQL that writes the same kind of sale. Both shops stay open together, since the first comparison
 * sells in each of them. Sales stay in their shop, so the invoice list is timed before any of the
 * measured sales, and the carts of 500 lines come after the ordinary ones.
 */
import { bareSale } from './bare-sale.ts'
import { type BenchShop, openBenchShop } from './bench-shop.ts'
import { compare, timesOf } from './compare.ts'
import { type Figure, mean, median } from './figure.ts'
import { seedProducts } from './sample-products.ts'
import { deliver, openTill, type Till } from './till.ts'

const LINES = 5
/** An empty shop still needs something to sell. */
const PRODUCTS_OF_EMPTY_SHOP = 100

/** Selling, and finding invoices, in an empty shop and in a copy of the big one. */
export async function measureSales(bigShopFile: string): Promise<Figure[]> {
  const empty = await openBenchShop()
  const big = await openBenchShop(bigShopFile)
  try {
    // The till is opened after this, and its products are then delivered: seeding alone leaves
    // every fiftieth product without stock.
    seedProducts(empty.db, PRODUCTS_OF_EMPTY_SHOP)
    const emptyTill = await openTill(empty)
    await deliver(empty, emptyTill.products)
    const bigTill = await openTill(big)
    // What `compare` takes as the bare side is here the same sale in the empty shop, so the aim of
    // 1.3 limits how much the shop's size may cost.
    const sizes = {
      request: () => bigTill.sell(LINES),
      bare: () => emptyTill.sell(LINES),
      reference: 'in an empty shop',
    }
    // the list first: its first page would otherwise hold the sales of 500 lines
    return [
      ...(await measureInvoiceList(big)),
      await compare('a sale of 5 lines in the big shop', { ...sizes, aim: 1.3 }),
      await compare('the same on average, with the checkpoints', { ...sizes, summary: mean }),
      ...(await measureLongSales(bigTill)),
      await measureAgainstBareSql(empty, emptyTill),
    ]
  } finally {
    await big.close()
    await empty.close()
  }
}

async function measureAgainstBareSql(shop: BenchShop, till: Till): Promise<Figure> {
  // Sells once through the application, outside the measurement, to have a real sale as the model
  // for the bare writes.
  const writeBare = bareSale(shop, (await till.sell(LINES)).sale.id)
  return compare('a sale of 5 lines', {
    aim: 1.6,
    request: () => till.sell(LINES),
    // Takes its cart from the same till, with as many lines, so both sides do comparable work.
    bare: () => writeBare(till.nextCart(LINES)),
  })
}

/** What a median hides: the sale that pays for a checkpoint, and the largest cart. */
async function measureLongSales(till: Till): Promise<Figure[]> {
  // All 500 are kept because the figure is their maximum; a few rounds might miss the slow sale
  // altogether.
  const ordinary = await timesOf(() => till.sell(LINES), 0, 500)
  const largest = await timesOf(() => till.sell(500), 0, 5)
  return [
    { name: 'the slowest of 500 sales in the big shop', measured: Math.max(...ordinary), unit: 'ms' },
    { name: 'a sale of 500 lines in the big shop', measured: median(largest), unit: 'ms' },
  ]
}

/**
 * Each key is appended to the figure's name, and the empty one stands for the plain first page.
 */
const INVOICE_QUERIES = {
  '': {},
  ', page 4,000': { page: 4000 },
  ', searching a number': { search: '12345' },
  ", searching a customer's name": { search: 'القحطاني' },
  ', searching one letter': { search: 'a' },
  ', searching in vain': { search: 'nothing' },
}

async function measureInvoiceList(shop: BenchShop): Promise<Figure[]> {
  const figures: Figure[] = []
  for (const [detail, query] of Object.entries(INVOICE_QUERIES)) {
    const times = await timesOf(() => shop.request('sales:list-invoices', query), 0, 21)
    const name = `a page of the big shop's invoices${detail}`
    figures.push({ name, measured: median(times), unit: 'ms', aim: { value: 50 } })
  }
  return figures
}
