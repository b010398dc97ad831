import { monthEnd } from '../calendar.ts'
import type { fixedAssets } from '../tables.ts'

type Asset = Pick<
  typeof fixedAssets.$inferSelect,
  'purchaseDate' | 'usefulLifeMonths' | 'costCents' | 'salvageCents'
>

/** The end of a month of the asset's life. Month 1 is that of the purchase, whatever its day. */
export function endOfLifeMonth({ purchaseDate }: Pick<Asset, 'purchaseDate'>, month: number): string {
  const purchase = new Date(purchaseDate)
  return monthEnd(purchase.getFullYear(), purchase.getMonth() + month)
}

/** How many months of the asset's life have ended by then. */
export function endedMonths(asset: Pick<Asset, 'purchaseDate' | 'usefulLifeMonths'>, by: string): number {
  let months = 0
  while (months < asset.usefulLifeMonths && endOfLifeMonth(asset, months + 1) <= by) months++
  return months
}

/** The depreciation of so many months together: each takes the same amount, and the last one the remainder too. */
export function depreciationOf(
  { costCents, salvageCents, usefulLifeMonths }: Omit<Asset, 'purchaseDate'>,
  months: number,
): number {
  const wholeCents = costCents - salvageCents
  return months === usefulLifeMonths ? wholeCents : Math.floor(wholeCents / usefulLifeMonths) * months
}
