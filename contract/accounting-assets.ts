/*
 * Defines the calls that list fixed assets, add one, run depreciation and dispose of one. Requests
 * are described by schemas, while results have only a TypeScript type, given through `typed`. The
 * three writes all carry `takesKey` and `leavesNothingToPost`.
 */
import { z } from 'zod'
import { isoDate, ledgerIdSchema, money } from './accounting.ts'
import type { AssetSummary, DepreciationOutcome } from './accounting-results.ts'
import { defineChannels, typed } from './channel.ts'

/**
 * The name is trimmed before it is measured, so one of spaces alone is refused. The useful life is
 * in whole months, up to 600, or 50 years, and never zero.
 */
export const createAssetInputSchema = z.object({
  name: z.string().trim().min(1).max(120),
  cost: money.positive(),
  /** What the asset is still worth at the end of its useful life. */
  salvage: money,
  usefulLifeMonths: z.int().min(1).max(600),
  purchaseDate: isoDate,
  /** "opening": held before the ledger began. */
  fundedFrom: z.enum(['cash', 'bank', 'opening']),
  vat: money.optional(),
})
export type CreateAssetInput = z.infer<typeof createAssetInputSchema>

/**
 * An empty object is valid, and it is also what the channel below declares for an absent request.
 */
const depreciationInputSchema = z.object({ upTo: isoDate.optional() })
export type DepreciationInput = z.infer<typeof depreciationInputSchema>

/**
 * `receivedIn` is required whatever the proceeds are, and has no "opening" as `fundedFrom` does.
 */
const disposeAssetInputSchema = z.object({
  assetId: ledgerIdSchema,
  proceeds: money,
  receivedIn: z.enum(['cash', 'bank']),
  date: isoDate,
})
export type DisposeAssetInput = z.infer<typeof disposeAssetInputSchema>

export const accountingAssetsChannels = defineChannels({
  accountingAssets: {
    channel: 'accounting:assets',
    api: 'accounting.assets',
    does: 'reads',
    browsers: 'signed in',
    result: typed<AssetSummary[]>(),
  },
  accountingCreateAsset: {
    channel: 'accounting:create-asset',
    api: 'accounting.createAsset',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    leavesNothingToPost: true,
    request: createAssetInputSchema,
    result: typed<AssetSummary>(),
  },
  accountingRunDepreciation: {
    channel: 'accounting:run-depreciation',
    api: 'accounting.runDepreciation',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    leavesNothingToPost: true,
    request: depreciationInputSchema,
    absent: {},
    absentFor: 'service',
    result: typed<DepreciationOutcome>(),
  },
  accountingDisposeAsset: {
    channel: 'accounting:dispose-asset',
    api: 'accounting.disposeAsset',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    leavesNothingToPost: true,
    request: disposeAssetInputSchema,
    result: typed<{ gainCents: number }>(),
  },
})
