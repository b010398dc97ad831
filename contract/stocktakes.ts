import { z } from 'zod'
import { isoDateTimeSchema, recordIdSchema } from './building-blocks.ts'
import { defineChannels, typed } from './channel.ts'
import { countedQuantitySchema } from './inventory.ts'
import { actorSchema, optionalText } from './shared-fields.ts'

const startStocktakeInputSchema = z.object({
  label: z.string().trim().min(1).max(120),
  notes: optionalText(500),
})
export type StartStocktakeInput = z.infer<typeof startStocktakeInputSchema>

const updateStocktakeLineInputSchema = z.object({
  stocktakeId: recordIdSchema,
  productId: recordIdSchema,
  /** Null confirms that the shelf holds what is expected now; a count that somebody has entered stays. */
  countedQty: countedQuantitySchema.nullable(),
  /** It is compared with the stock of that moment: the tills go on selling while a count isn't saved. */
  countedMsAgo: z.int().min(0).optional(),
  /** The answer's `lines` then hold only the counted one, instead of up to 10,000. */
  onlyThisLine: z.boolean().optional(),
})
export type UpdateStocktakeLineInput = z.infer<typeof updateStocktakeLineInputSchema>

/** With `withoutLines`, each stocktake comes with its `lineCount` and empty `lines`. */
const stocktakeListQuerySchema = z.object({ withoutLines: z.boolean().optional() }).optional()
export type StocktakeListQuery = z.infer<typeof stocktakeListQuerySchema>

/**
 * Expected is what the books have now, or had when the product was counted. The counted quantity and the variance
 * are null until then; the variance is what completing the stocktake books.
 */
const stocktakeLineSummarySchema = z.object({
  id: recordIdSchema,
  productId: recordIdSchema,
  productSku: z.string(),
  productName: z.string(),
  productNameAr: z.string().nullable(),
  expectedQty: z.int(),
  countedQty: z.int().nullable(),
  variance: z.int().nullable(),
})
export type StocktakeLineSummary = z.infer<typeof stocktakeLineSummarySchema>

const safeStocktakeSummarySchema = z.object({
  id: recordIdSchema,
  label: z.string(),
  status: z.enum(['open', 'completed', 'cancelled']),
  notes: z.string().nullable(),
  actor: actorSchema,
  lineCount: z.int(),
  /** Present when the shop had more active products than one stocktake holds. */
  leftOutCount: z.int().optional(),
  completedAt: isoDateTimeSchema.nullable(),
  createdAt: isoDateTimeSchema,
  updatedAt: isoDateTimeSchema,
  lines: z.array(stocktakeLineSummarySchema),
})
export type SafeStocktakeSummary = z.infer<typeof safeStocktakeSummarySchema>

/** Up to 10,000 lines. */
const wholeStocktake = { result: typed<SafeStocktakeSummary>(), answeredInPieces: true } as const

export const stocktakesChannels = defineChannels({
  inventoryStocktakeStart: {
    channel: 'inventory:stocktake:start',
    api: 'inventory.startStocktake',
    does: 'writes',
    browsers: 'signed in',
    request: startStocktakeInputSchema,
    ...wholeStocktake,
  },
  inventoryStocktakeGet: {
    channel: 'inventory:stocktake:get',
    api: 'inventory.getStocktake',
    does: 'reads',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    ...wholeStocktake,
  },
  inventoryStocktakeList: {
    channel: 'inventory:stocktake:list',
    api: 'inventory.listStocktakes',
    does: 'reads',
    browsers: 'signed in',
    request: stocktakeListQuerySchema,
    absent: {},
    absentFor: 'service',
    result: typed<SafeStocktakeSummary[]>(),
    answeredInPieces: true,
  },
  inventoryStocktakeUpdateLine: {
    channel: 'inventory:stocktake:update-line',
    api: 'inventory.updateStocktakeLine',
    does: 'writes',
    browsers: 'signed in',
    request: updateStocktakeLineInputSchema,
    result: safeStocktakeSummarySchema,
  },
  inventoryStocktakeComplete: {
    channel: 'inventory:stocktake:complete',
    api: 'inventory.completeStocktake',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    request: recordIdSchema,
    requestCheckedBy: 'service',
    ...wholeStocktake,
  },
  inventoryStocktakeCancel: {
    channel: 'inventory:stocktake:cancel',
    api: 'inventory.cancelStocktake',
    does: 'writes',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    ...wholeStocktake,
  },
})
