/*
 * Declares the stock reports: inventory totals, low stock, dead stock, expiring batches, product
 * movements and stocktakes. Rows about products spread the shared `reportedProduct` fields, and
 * the reports over a date range spread `reportedPeriod`. Some schemas go into the channel table as
 * they are, while others only supply the type of a result that is answered in pieces.
 */
import { z } from 'zod'
import { isoDateTimeSchema, pageFields, recordIdSchema } from './building-blocks.ts'
import { defineChannels, typed } from './channel.ts'
import { reportDateRangeQuerySchema, reportedPeriod, reportedProduct } from './reports.ts'

/**
 * `totalValuation` can be null, which is not the same as a stock worth 0, and `missingCostItems`
 * can be absent. A reader has to handle both.
 */
const inventoryReportSchema = z.object({
  itemCount: z.int(),
  totalUnits: z.int(),
  totalValuation: z.number().nullable(),
  missingCostItems: z.int().optional(),
  lowStockCount: z.int(),
  outOfStockCount: z.int(),
})
export type InventoryReport = z.infer<typeof inventoryReportSchema>

/**
 * Each row has both numbers, so the shortfall can be worked out from it: 3 on hand with a minimum
 * of 10 is 7 short.
 */
const lowStockReportSchema = z.object({
  rows: z.array(z.object({ ...reportedProduct, quantityOnHand: z.int(), minStock: z.int() })),
})
export type LowStockReport = z.infer<typeof lowStockReportSchema>

/**
 * An empty object parses to 90 days, but undefined is refused; the channel entry names `{}` for an
 * absent request.
 */
const deadStockReportQuerySchema = z.object({ staleDays: z.int().min(1).max(3650).default(90) })
export type DeadStockReportQuery = z.infer<typeof deadStockReportQuerySchema>

/**
 * Repeats the number of days so that a reader sees which limit applied, even if it was the
 * default. `lastSoldAt` is null where there is no sale to date.
 */
const deadStockReportSchema = z.object({
  staleDays: z.int(),
  rows: z.array(
    z.object({
      ...reportedProduct,
      quantityOnHand: z.int(),
      lastSoldAt: isoDateTimeSchema.nullable(),
    }),
  ),
})
export type DeadStockReport = z.infer<typeof deadStockReportSchema>

/**
 * A row stands for a batch, so one product can appear several times; `batchId` tells its rows
 * apart.
 */
const expiryReportSchema = z.object({
  rows: z.array(
    z.object({
      ...reportedProduct,
      batchId: recordIdSchema,
      expiresAt: isoDateTimeSchema,
      quantity: z.int(),
    }),
  ),
})
export type ExpiryReport = z.infer<typeof expiryReportSchema>

// An intersection, because the order of the period is to be tested before the paging fields.
export const productMovementReportQuerySchema = reportDateRangeQuerySchema.and(
  z.object({ page: pageFields.page, pageSize: z.int().min(1).max(200).default(50) }),
)
/**
 * Both halves parse the same input and their results are merged. An intersection has no `extend`,
 * so a new filter belongs in the second object.
 */
export type ProductMovementReportQuery = z.infer<typeof productMovementReportQuerySchema>

/**
 * With a `total` of 120 and a `pageSize` of 50 there are three pages, the last with 20 rows.
 * `quantityDelta` may be negative.
 */
const productMovementReportSchema = z.object({
  ...reportedPeriod,
  rows: z.array(
    z.object({
      id: recordIdSchema,
      productSku: z.string(),
      productName: z.string(),
      type: z.string(),
      quantityDelta: z.int(),
      actorName: z.string().nullable(),
      createdAt: isoDateTimeSchema,
    }),
  ),
  total: z.int(),
  page: z.int(),
  pageSize: z.int(),
})
export type ProductMovementReport = z.infer<typeof productMovementReportSchema>

/**
 * Has no paging fields, unlike the movements, so all stocktakes of the period come in one answer.
 */
const stocktakingReportSchema = z.object({
  ...reportedPeriod,
  rows: z.array(
    z.object({
      id: recordIdSchema,
      label: z.string(),
      status: z.string(),
      actorName: z.string(),
      lineCount: z.int(),
      varianceUnits: z.int(),
      completedAt: isoDateTimeSchema.nullable(),
      createdAt: isoDateTimeSchema,
    }),
  ),
})
export type StocktakingReport = z.infer<typeof stocktakingReportSchema>

/**
 * For low stock, dead stock and expiry, the table gets `typed` in place of the schema. Those three
 * schemas serve only to infer the types here, so tightening a rule in them changes no check at run
 * time.
 */
export const stockReportsChannels = defineChannels({
  reportsInventory: {
    channel: 'reports:inventory',
    api: 'reports.inventory',
    does: 'reads',
    browsers: 'signed in',
    result: inventoryReportSchema,
  },
  reportsLowStock: {
    channel: 'reports:low-stock',
    api: 'reports.lowStock',
    does: 'reads',
    browsers: 'signed in',
    result: typed<LowStockReport>(),
    answeredInPieces: true,
  },
  reportsDeadStock: {
    channel: 'reports:dead-stock',
    api: 'reports.deadStock',
    does: 'reads',
    browsers: 'signed in',
    request: deadStockReportQuerySchema,
    absent: {},
    result: typed<DeadStockReport>(),
    answeredInPieces: true,
  },
  reportsExpiry: {
    channel: 'reports:expiry',
    api: 'reports.expiry',
    does: 'reads',
    browsers: 'signed in',
    result: typed<ExpiryReport>(),
    answeredInPieces: true,
  },
  reportsProductMovement: {
    channel: 'reports:product-movement',
    api: 'reports.productMovement',
    does: 'reads',
    browsers: 'signed in',
    request: productMovementReportQuerySchema,
    result: productMovementReportSchema,
  },
  reportsStocktaking: {
    channel: 'reports:stocktaking',
    api: 'reports.stocktaking',
    does: 'reads',
    browsers: 'signed in',
    request: reportDateRangeQuerySchema,
    result: stocktakingReportSchema,
  },
})
