/*
 * Describes the one request behind the dashboard and the single answer that fills the whole
 * screen: figures of today, debts, alerts, best products and cashiers, and the sales trend. The
 * product and cashier rows and the start of the books reuse fields of the reports, so both name
 * them alike.
 */
import { z } from 'zod'
import { isoDateTimeSchema } from './building-blocks.ts'
import { defineChannels } from './channel.ts'
import { booksBeganAt, reportedCashier, reportedProduct } from './reports.ts'

/**
 * Whole numbers from 2 to 30 pass; 1, 31 and 7.5 are refused. There is no default here, so an
 * absent `trendDays` reaches the handler as undefined and the length of the trend has to be chosen
 * there.
 */
const dashboardSummaryQuerySchema = z.object({ trendDays: z.int().min(2).max(30).optional() })
export type DashboardSummaryQuery = z.infer<typeof dashboardSummaryQuerySchema>

/** An unknown cost leaves the profit null. */
const dashboardSummarySchema = z.object({
  generatedAt: isoDateTimeSchema,
  todayFrom: isoDateTimeSchema,
  todayTo: isoDateTimeSchema,
  booksBeganAt,
  today: z.object({
    orderCount: z.int(),
    saleCount: z.int(),
    returnCount: z.int(),
    netSales: z.number(),
    profit: z.number().nullable(),
    grossProfit: z.number().nullish(),
    cashSales: z.number(),
    cardSales: z.number(),
    creditSales: z.number(),
  }),
  balances: z.object({ customerDebt: z.number(), supplierDebt: z.number() }),
  alerts: z.object({ lowStockCount: z.int(), expiringProductCount: z.int() }),
  topProducts: z.array(z.object({ ...reportedProduct, quantitySold: z.int(), netRevenue: z.number() })),
  topCashiers: z.array(z.object({ ...reportedCashier, saleCount: z.int(), netSales: z.number() })),
  salesTrend: z.array(z.object({ date: z.string(), orderCount: z.int(), netSales: z.number() })),
})
/**
 * `profit` is always present and null when it can't be known, whereas `grossProfit` may also be
 * missing altogether. Code that reads them must not take either case for zero.
 */
export type DashboardSummary = z.infer<typeof dashboardSummarySchema>

/**
 * A missing payload is read as `{}`, which passes because `trendDays` is optional. The same
 * `absent` entry makes the argument optional in the desktop API, so `dashboard.summary()` can be
 * called with nothing.
 */
export const dashboardChannels = defineChannels({
  dashboardSummary: {
    channel: 'dashboard:summary',
    api: 'dashboard.summary',
    does: 'reads',
    browsers: 'signed in',
    request: dashboardSummaryQuerySchema,
    absent: {},
    result: dashboardSummarySchema,
  },
})
