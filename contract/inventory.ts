/*
 * Sets out what the inventory calls accept and answer: zod schemas for stock lists, movements,
 * changes and summaries, the static types inferred from them, and a channel table that ties them
 * together. Input schemas bound the quantities and fill in list defaults, while the answer schemas
 * give the shape of stock items, movements and totals. Two quantity ranges are shared by the
 * stock-changing inputs, so a change to either reaches several calls at once. Nothing here reads
 * or changes stock.
 */
import { z } from 'zod'
import { isoDateTimeSchema, moneySchema, pageFields, pageOf, recordIdSchema } from './building-blocks.ts'
import { defineChannels, typed } from './channel.ts'
import { searchTextSchema } from './list-fields.ts'
import { formMessages } from './messages/form-messages.ts'
import { schemaText } from './messages/schema-texts.ts'
import { actorSchema, optionalText } from './shared-fields.ts'

/**
 * These are filter words, not the item statuses: `all` and `expiring` never occur as a `status` in
 * the item summary, and its `ok` can't be filtered for. A filter therefore can't be applied by
 * comparing it with an item's status alone.
 */
export const STOCK_STATUS_FILTERS = ['all', 'low', 'out', 'expiring', 'expired', 'damaged'] as const

/**
 * Both ends are inclusive, and the one message serves each way to fail. With 1 and 1,000,000 as
 * bounds, 1 passes, while 0, 1.5 and 1,000,001 give the same text.
 */
const unitsBetween = (least: number, most: number, message: string) =>
  z.int(message).min(least, message).max(most, message)

/** The bounds of a counted quantity. */
export const countedQuantitySchema = unitsBetween(0, 10_000_000, schemaText(formMessages.countedQuantity))
/**
 * Zero and negative amounts are refused, so a caller can't reverse a receipt or an issue by its
 * sign. The direction comes from the call chosen, and the sign appears only in the answer's
 * `quantityDelta`.
 */
const movedQuantity = unitsBetween(1, 1_000_000, schemaText(formMessages.movedQuantity))

/**
 * Defaults apply only to a missing field: leaving out `status` gives `all`, but sending null for
 * it fails. The two ids accept null as well, with the same meaning as leaving them out.
 */
const inventoryListQuerySchema = z.object({
  search: searchTextSchema.default(''),
  productId: recordIdSchema.nullable().default(null),
  status: z.enum(STOCK_STATUS_FILTERS).default('all'),
  categoryId: recordIdSchema.nullable().default(null),
  ...pageFields,
})
/**
 * Inferred from the parsed output, so the fields with defaults are always present here, though a
 * caller may omit them.
 */
export type InventoryListQuery = z.infer<typeof inventoryListQuerySchema>

/**
 * `type` is free text, so an unknown movement type passes this check. Trimming runs before the
 * length check: 32 characters with a space at each end still pass, and a blank string becomes an
 * empty one, not null.
 */
const inventoryMovementListQuerySchema = z.object({
  search: searchTextSchema.default(''),
  productId: recordIdSchema.nullable().default(null),
  type: z.string().trim().max(32).nullable().default(null),
  ...pageFields,
})
export type InventoryMovementListQuery = z.infer<typeof inventoryMovementListQuerySchema>

/**
 * Both dates go through the same text helper as the notes, not through `isoDateTimeSchema`, which
 * the answers use for `expiresAt`.
 */
const receiveStockInputSchema = z.object({
  productId: recordIdSchema,
  quantity: movedQuantity,
  unitCost: moneySchema.optional(),
  expiresAt: optionalText(40),
  producedAt: optionalText(40),
  batchNumber: optionalText(60),
  notes: optionalText(500),
})
export type ReceiveStockInput = z.infer<typeof receiveStockInputSchema>

const issueStockInputSchema = z.object({
  productId: recordIdSchema,
  quantity: movedQuantity,
  notes: optionalText(500),
})
export type IssueStockInput = z.infer<typeof issueStockInputSchema>

/**
 * Uses the counted range because a count may find nothing, so 0 is valid here and refused in the
 * other stock inputs. With 12 on hand and 9 counted, the caller sends 9, not 3 or -3.
 */
const adjustStockInputSchema = z.object({
  productId: recordIdSchema,
  /** The new quantity on hand, not a difference. */
  quantity: countedQuantitySchema,
  reason: optionalText(200),
})
export type AdjustStockInput = z.infer<typeof adjustStockInputSchema>

/**
 * `damage` and `expiry` name the reason for the write-off. They are not the `damaged` and
 * `expired` spellings used for a movement's `condition`, so the values can't be copied across
 * unchanged.
 */
const writeOffStockInputSchema = z.object({
  productId: recordIdSchema,
  quantity: movedQuantity,
  type: z.enum(['damage', 'expiry']),
  notes: optionalText(500),
})
export type WriteOffStockInput = z.infer<typeof writeOffStockInputSchema>

const safeStockItemSummarySchema = z.object({
  productId: recordIdSchema,
  sku: z.string(),
  name: z.string(),
  category: z.object({ id: recordIdSchema, name: z.string() }).nullable(),
  unit: z.object({ id: recordIdSchema, symbol: z.string() }),
  /** Negative after sales beyond the stock. */
  quantityOnHand: z.int(),
  minStock: z.int(),
  maxStock: z.int().nullable(),
  purchasePrice: z.number(),
  /** Null when the cost record does not cover the quantity on hand. */
  valuation: z.number().nullable(),
  trackExpiry: z.boolean(),
  damagedQuantity: z.int(),
  expiredQuantity: z.int(),
  expiringSoonQuantity: z.int(),
  nearestExpiry: isoDateTimeSchema.nullish(),
  status: z.enum(['ok', 'low', 'out', 'expired', 'damaged']),
})
export type SafeStockItemSummary = z.infer<typeof safeStockItemSummarySchema>

const inventoryListResultSchema = pageOf(safeStockItemSummarySchema)
export type InventoryListResult = z.infer<typeof inventoryListResultSchema>

/**
 * `type` stays an open string, as in the movement query, so a new kind of movement needs no change
 * to this schema.
 */
const safeInventoryMovementSummarySchema = z.object({
  id: recordIdSchema,
  productId: recordIdSchema,
  productSku: z.string(),
  productName: z.string(),
  type: z.string(),
  /** Positive into the stock, negative out of it. */
  quantityDelta: z.int(),
  referenceType: z.string().nullable(),
  referenceId: z.string().nullable(),
  notes: z.string().nullable(),
  unitCost: z.number().nullable(),
  condition: z.enum(['good', 'damaged', 'expired']).nullable(),
  expiresAt: isoDateTimeSchema.nullable(),
  actor: actorSchema.nullable(),
  createdAt: isoDateTimeSchema,
})
export type SafeInventoryMovementSummary = z.infer<typeof safeInventoryMovementSummarySchema>

const inventoryMovementListResultSchema = pageOf(safeInventoryMovementSummarySchema)
export type InventoryMovementListResult = z.infer<typeof inventoryMovementListResultSchema>

/**
 * `since` may be left out, as on a first request, when there is no earlier `last` to send.
 */
const movedStockQuerySchema = z.object({ since: z.int().min(0).optional() })
export type MovedStockQuery = z.infer<typeof movedStockQuerySchema>

/** `last` is the next request's `since`. */
export interface MovedStock {
  readonly last: number
  readonly products: { productId: string; quantityOnHand: number }[]
}

/**
 * `totalValuation` can be null, which readers must keep apart from a total of 0.
 * `missingCostItems` may be absent altogether.
 */
const inventoryAlertsSummarySchema = z.object({
  lowStockCount: z.int(),
  outOfStockCount: z.int(),
  expiredCount: z.int(),
  damagedCount: z.int(),
  expiringSoonCount: z.int(),
  totalValuation: z.number().nullable(),
  missingCostItems: z.int().optional(),
})
export type InventoryAlertsSummary = z.infer<typeof inventoryAlertsSummarySchema>

const inventoryValuationSummarySchema = z.object({
  totalValuation: z.number().nullable(),
  missingCostItems: z.int().optional(),
  itemCount: z.int(),
})
export type InventoryValuationSummary = z.infer<typeof inventoryValuationSummarySchema>

/**
 * Every entry that writes sets `takesKey`, and no reading entry does. `stockAdjust` and
 * `inventoryAdjust` take the same input but answer differently: the first with `ok`, the second
 * with the movement. Results given through `typed` carry a compile-time type only, so no zod
 * schema here describes them. The expired-only request accepts an empty list and repeated ids, up
 * to 500 entries.
 */
export const inventoryChannels = defineChannels({
  stockAdjust: {
    channel: 'stock:adjust',
    api: 'stock.adjust',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    request: adjustStockInputSchema,
    answer: 'ok',
  },
  inventoryList: {
    channel: 'inventory:list',
    api: 'inventory.list',
    does: 'reads',
    browsers: 'signed in',
    request: inventoryListQuerySchema,
    result: inventoryListResultSchema,
  },
  inventoryMovementsList: {
    channel: 'inventory:movements:list',
    api: 'inventory.listMovements',
    does: 'reads',
    browsers: 'signed in',
    request: inventoryMovementListQuerySchema,
    result: inventoryMovementListResultSchema,
  },
  inventoryMovedStock: {
    channel: 'inventory:moved-stock',
    api: 'inventory.movedStock',
    does: 'reads',
    browsers: 'signed in',
    isQuiet: true,
    request: movedStockQuerySchema,
    result: typed<MovedStock>(), // after an import, thousands of products
    answeredInPieces: true,
  },
  inventoryAlerts: {
    channel: 'inventory:alerts',
    api: 'inventory.alerts',
    does: 'reads',
    browsers: 'signed in',
    result: inventoryAlertsSummarySchema,
  },
  inventoryValuation: {
    channel: 'inventory:valuation',
    api: 'inventory.valuation',
    does: 'reads',
    browsers: 'signed in',
    result: inventoryValuationSummarySchema,
  },
  inventoryExpiredOnly: {
    channel: 'inventory:expired-only',
    api: 'inventory.expiredOnly',
    does: 'reads',
    isLookUp: true,
    browsers: 'signed in',
    request: z.array(recordIdSchema).max(500),
    requestCheckedBy: 'service',
    result: typed<string[]>(),
  },
  inventoryReceive: {
    channel: 'inventory:receive',
    api: 'inventory.receive',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    request: receiveStockInputSchema,
    result: safeInventoryMovementSummarySchema,
  },
  inventoryIssue: {
    channel: 'inventory:issue',
    api: 'inventory.issue',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    request: issueStockInputSchema,
    result: safeInventoryMovementSummarySchema,
  },
  inventoryAdjust: {
    channel: 'inventory:adjust',
    api: 'inventory.adjust',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    request: adjustStockInputSchema,
    result: safeInventoryMovementSummarySchema,
  },
  inventoryWriteOff: {
    channel: 'inventory:write-off',
    api: 'inventory.writeOff',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    request: writeOffStockInputSchema,
    result: safeInventoryMovementSummarySchema,
  },
})
