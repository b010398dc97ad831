import { sumOf } from '#common/sum-of.ts'
import { saleReturnCosts } from '#main/accounting/index.ts'
import { type Db, inSlices, mustExist } from '#main/runtime/index.ts'
import type { Period } from '../period.ts'
import { type ProductSales, productSales } from '../sales/product-sales.ts'
import { salesTotals } from '../sales/sales-totals.ts'
import { type GoodsCosts, goodsCosts } from './goods-costs.ts'

export interface ProductFacts extends ProductSales {
  readonly costCents: number | null
}

/** An unknown cost is null, and so is every sum with an unknown part. */
export interface SalesFinancialFacts {
  /** In the order in which they were first sold. */
  readonly products: readonly ProductFacts[]
  readonly revenueCents: number
  readonly costCents: number | null
  /** The lines whose goods have no known cost. */
  readonly missingCosts: number
}

/** About 5 ms of reading. */
const RETURNS_AT_ONCE = 50

/** For `db.readApart`, together with whatever must show the shop at the same moment. */
export const factQueries = (period: Period) =>
  [salesTotals(period), productSales(period), goodsCosts(period)] as const

/** What the documents of a period brought in, and what their goods had cost. */
export async function salesFinancialFacts(
  db: Db,
  [total]: readonly { readonly netCents: number }[],
  sold: readonly ProductSales[],
  recordedCosts: readonly GoodsCosts[],
): Promise<SalesFinancialFacts> {
  const costs = await withReturnCosts(db, recordedCosts)
  const costsOf = Map.groupBy(costs, ({ productId }) => productId)
  return {
    products: sold.map(product => ({ ...product, costCents: sumOfCosts(costsOf.get(product.productId)) })),
    revenueCents: mustExist(total).netCents,
    costCents: sumOfCosts(costs),
    missingCosts: sumOf(costs, ({ unvaluedLines }) => unvaluedLines),
  }
}

const sumOfCosts = (costs: readonly GoodsCosts[] = []): number | null =>
  costs.some(({ unvaluedLines }) => unvaluedLines > 0) ? null : sumOf(costs, ({ costCents }) => costCents)

/** A return takes back what its sale had booked, as in the ledger; the stock may value the goods otherwise by now. */
async function withReturnCosts(db: Db, costs: readonly GoodsCosts[]): Promise<readonly GoodsCosts[]> {
  const returnIds = new Set(costs.flatMap(({ returnId }) => returnId ?? []))
  const booked = new Map<string, ReturnType<typeof saleReturnCosts>>()
  for await (const slice of inSlices([...returnIds], RETURNS_AT_ONCE))
    for (const id of slice) booked.set(id, saleReturnCosts(db, id))
  return costs.map(cost => {
    const bookedCents = cost.returnId && booked.get(cost.returnId)?.get(cost.productId)
    return typeof bookedCents === 'number' ? { ...cost, costCents: -bookedCents, unvaluedLines: 0 } : cost
  })
}
