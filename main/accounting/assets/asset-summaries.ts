/*
 * Turns rows of the asset register into summaries without `seq` and `createdAt`, adding the book
 * value: a cost of 100000 with 38571 depreciated leaves 61429.
 */
import { desc } from 'drizzle-orm'
import type { AssetSummary } from '#contract/accounting-results.ts'
import type { Reader } from '#main/runtime/index.ts'
import { fixedAssets } from '../tables.ts'

type Asset = typeof fixedAssets.$inferSelect

export const assetSummary = ({ seq: _, createdAt: _created, ...asset }: Asset): AssetSummary => ({
  ...asset,
  bookValueCents: asset.costCents - asset.accumulatedCents,
})

/** The latest first. */
export const listAssets = (db: Reader): AssetSummary[] =>
  db.select().from(fixedAssets).orderBy(desc(fixedAssets.seq)).all().map(assetSummary)
