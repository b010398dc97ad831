/*
 * Describes the period query that six sales and profit reports share, and the answer of each.
 * Groups of fields are kept as plain objects and spread into the schemas, so rows and totals that
 * use the same group can't drift apart. The answers repeat the period they cover. Those by product
 * and of profit are sent in pieces and declared through `typed`, so their schemas serve here only
 * to infer the types.
 */
import { z } from 'zod'
import { isoDateTimeSchema, recordIdSchema } from './building-blocks.ts'
import { defineChannels, typed } from './channel.ts'
import { formMessages } from './messages/form-messages.ts'
import { schemaText } from './messages/schema-texts.ts'

/** Both moments belong to the period. */
export const reportedPeriod = { from: isoDateTimeSchema, to: isoDateTimeSchema }
/** Set where the shop traded before the books began as well as after: its records are added to the books. */
export const booksBeganAt = isoDateTimeSchema.optional()
/**
 * A plain object, not a schema: spread it into `z.object`, as the product and profit rows do.
 */
export const reportedProduct = {
  productId: recordIdSchema,
  productSku: z.string(),
  productName: z.string(),
}
export const reportedCashier = { cashierId: recordIdSchema, cashierName: z.string() }

/**
 * Equal moments pass, since only a later start is refused. Times are compared, not texts:
 * "00:00:00.001Z" sorts before "00:00:00Z" but is a millisecond later. An unreadable date gives
 * NaN, which passes this negated test and is left to the field's schema.
 */
export const reportDateRangeQuerySchema = z
  .object(reportedPeriod)
  .refine(({ from, to }) => !(Date.parse(from) > Date.parse(to)), schemaText(formMessages.periodReversed))
export type ReportDateRangeQuery = z.infer<typeof reportDateRangeQuerySchema>

/** Returns are subtracted from the amounts. */
const salesFigures = {
  saleCount: z.int(),
  returnCount: z.int(),
  grossSales: z.number(),
  netSales: z.number(),
  tax: z.number(),
}

const reportTotalsSummarySchema = z.object(salesFigures)
export type ReportTotalsSummary = z.infer<typeof reportTotalsSummarySchema>

/** The documents of a day (YYYY-MM-DD) or of a month (YYYY-MM). */
const reportPeriodRowSchema = z.object({ period: z.string(), ...salesFigures })
export type ReportPeriodRow = z.infer<typeof reportPeriodRowSchema>

const dailySalesReportSchema = z.object({
  ...reportedPeriod,
  rows: z.array(reportPeriodRowSchema),
  totals: reportTotalsSummarySchema,
})
export type DailySalesReport = z.infer<typeof dailySalesReportSchema>

/**
 * The very same schema object, so a change to the daily report changes this one. Only the text in
 * `period` differs, such as "2026-03" in place of "2026-03-01".
 */
const monthlySalesReportSchema = dailySalesReportSchema

/**
 * Rows lack `grossSales`, which is why `salesFigures` isn't spread here, and there are no totals.
 */
const salesByCashierReportSchema = z.object({
  ...reportedPeriod,
  rows: z.array(
    z.object({
      ...reportedCashier,
      saleCount: z.int(),
      returnCount: z.int(),
      netSales: z.number(),
      tax: z.number(),
    }),
  ),
})
export type SalesByCashierReport = z.infer<typeof salesByCashierReportSchema>

/**
 * Sold and returned quantities stay apart: 5 sold and 2 returned are sent as 5 and 2, not as 3.
 */
const soldFigures = { quantitySold: z.int(), quantityReturned: z.int(), netRevenue: z.number() }

const salesByProductReportSchema = z.object({
  ...reportedPeriod,
  rows: z.array(z.object({ ...reportedProduct, ...soldFigures })),
})
export type SalesByProductReport = z.infer<typeof salesByProductReportSchema>

/**
 * `categoryId` can be null but `categoryName` is still required, so a row without a category needs
 * a label, and the id alone can't serve as a text key.
 */
const salesByCategoryReportSchema = z.object({
  ...reportedPeriod,
  rows: z.array(
    z.object({ categoryId: recordIdSchema.nullable(), categoryName: z.string(), ...soldFigures }),
  ),
})
export type SalesByCategoryReport = z.infer<typeof salesByCategoryReportSchema>

/** An unknown cost makes every figure that depends on it null. */
const profitReportSchema = z.object({
  ...reportedPeriod,
  booksBeganAt,
  rows: z.array(
    z.object({
      ...reportedProduct,
      quantityNet: z.int(),
      revenue: z.number(),
      cost: z.number().nullable(),
      profit: z.number().nullable(),
    }),
  ),
  totalRevenue: z.number(),
  totalCost: z.number().nullable(),
  totalProfit: z.number().nullable(),
  operatingExpenses: z.number().optional(),
  otherIncome: z.number().optional(),
  netIncome: z.number().nullish(),
  ledgerGrossProfit: z.number().nullish(),
  reconciliationDifference: z.number().nullish(),
  missingCostLines: z.int().optional(),
})
/**
 * Test for null before calculating: JavaScript counts null as 0, so 100 less an unknown cost would
 * look like a profit of 100. The nullish figures can also be absent altogether.
 */
export type ProfitReport = z.infer<typeof profitReportSchema>

/**
 * All of these only read and take the same query, so a rule added to it applies to every report
 * here.
 */
export const reportsChannels = defineChannels({
  reportsDailySales: {
    channel: 'reports:daily-sales',
    api: 'reports.dailySales',
    does: 'reads',
    browsers: 'signed in',
    request: reportDateRangeQuerySchema,
    result: dailySalesReportSchema,
  },
  reportsMonthlySales: {
    channel: 'reports:monthly-sales',
    api: 'reports.monthlySales',
    does: 'reads',
    browsers: 'signed in',
    request: reportDateRangeQuerySchema,
    result: monthlySalesReportSchema,
  },
  reportsSalesByCashier: {
    channel: 'reports:sales-by-cashier',
    api: 'reports.salesByCashier',
    does: 'reads',
    browsers: 'signed in',
    request: reportDateRangeQuerySchema,
    result: salesByCashierReportSchema,
  },
  reportsSalesByProduct: {
    channel: 'reports:sales-by-product',
    api: 'reports.salesByProduct',
    does: 'reads',
    browsers: 'signed in',
    request: reportDateRangeQuerySchema,
    result: typed<SalesByProductReport>(),
    answeredInPieces: true,
  },
  reportsSalesByCategory: {
    channel: 'reports:sales-by-category',
    api: 'reports.salesByCategory',
    does: 'reads',
    browsers: 'signed in',
    request: reportDateRangeQuerySchema,
    result: salesByCategoryReportSchema,
  },
  reportsProfit: {
    channel: 'reports:profit',
    api: 'reports.profit',
    does: 'reads',
    browsers: 'signed in',
    request: reportDateRangeQuerySchema,
    result: typed<ProfitReport>(),
    answeredInPieces: true,
  },
})
