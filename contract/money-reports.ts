/*
 * Describes the answers of the reports on purchases, customers, suppliers, cash, expenses, tax and
 * the balance sheet. Each schema starts from the shared period fields and adds its own figures,
 * and every channel takes the same date range as its request. The schemas check types only: they
 * neither compute totals nor compare figures with one another.
 */
import { z } from 'zod'
import { isoDateTimeSchema, recordIdSchema } from './building-blocks.ts'
import { defineChannels, typed } from './channel.ts'
import { customerReportSummarySchema } from './customers.ts'
import { booksBeganAt, reportDateRangeQuerySchema, reportedPeriod } from './reports.ts'
import { supplierReportSummarySchema } from './supplier-accounts.ts'

/**
 * Returns are a figure of their own beside the purchases, and nothing here says whether
 * totalPurchases already has them deducted. Counts must be whole, while amounts may have any sign
 * and any number of decimals.
 */
const purchasesReportSchema = z.object({
  ...reportedPeriod,
  purchaseCount: z.int(),
  returnCount: z.int(),
  totalPurchases: z.number(),
  totalReturns: z.number(),
  totalPaid: z.number(),
})
export type PurchasesReport = z.infer<typeof purchasesReportSchema>

/**
 * Spreading the shape copies the summary's fields to the top level, so a field added to the
 * customer summary appears in this report as well. Where names collide, the later entry wins.
 */
const customersReportSchema = z.object({
  ...reportedPeriod,
  ...customerReportSummarySchema.shape,
  creditSalesTotal: z.number(),
  paymentsTotal: z.number(),
})
export type CustomersReport = z.infer<typeof customersReportSchema>

const suppliersReportSchema = z.object({
  ...reportedPeriod,
  ...supplierReportSummarySchema.shape,
  purchaseTotal: z.number(),
  paymentTotal: z.number(),
})
export type SuppliersReport = z.infer<typeof suppliersReportSchema>

/**
 * Every total is required, so a period without movements must report 0 and not leave the field
 * out.
 */
const cashPeriodReportSchema = z.object({
  ...reportedPeriod,
  sessionCount: z.int(),
  totalDeposits: z.number(),
  totalWithdrawals: z.number(),
  totalExpenses: z.number(),
  totalIncome: z.number(),
  totalAdjustments: z.number(),
  totalDifference: z.number(),
})
export type CashPeriodReport = z.infer<typeof cashPeriodReportSchema>

/** Amounts without the VAT that the shop gets back. */
const expensesReportSchema = z.object({
  ...reportedPeriod,
  totalExpenses: z.number(),
  rows: z.array(
    z.object({
      id: recordIdSchema,
      amount: z.number(),
      reference: z.string().nullable(),
      notes: z.string().nullable(),
      actorName: z.string(),
      createdAt: isoDateTimeSchema,
    }),
  ),
})
/**
 * The channel below refers to this type and not to the schema, unlike the other reports, and is
 * the only one here marked as answered in pieces. A changed field in the schema therefore reaches
 * the channel through this type.
 */
export type ExpensesReport = z.infer<typeof expensesReportSchema>

/**
 * netTax is delivered as a figure of its own; parsing does not check it against salesTax and
 * purchaseTax.
 */
const taxReportSchema = z.object({
  ...reportedPeriod,
  booksBeganAt,
  salesTax: z.number(),
  purchaseTax: z.number(),
  netTax: z.number(),
})
export type TaxReport = z.infer<typeof taxReportSchema>

/**
 * The part called other may be missing from a section, but its total may not. isBalanced is
 * reported by the sender and not derived here: assets of 1,000 against 990 of liabilities and
 * equity would parse with either value.
 */
const balanceSheetReportSchema = z.object({
  ...reportedPeriod,
  asOf: isoDateTimeSchema,
  assets: z.object({
    inventory: z.number(),
    receivables: z.number(),
    cash: z.number(),
    other: z.number().optional(),
    total: z.number(),
  }),
  liabilities: z.object({ payables: z.number(), other: z.number().optional(), total: z.number() }),
  equity: z.object({ retainedEarnings: z.number(), other: z.number().optional(), total: z.number() }),
  totalLiabilitiesAndEquity: z.number(),
  isBalanced: z.boolean(),
})
export type BalanceSheetReport = z.infer<typeof balanceSheetReportSchema>

/**
 * These calls only read, and all of them are open to signed-in browsers.
 */
export const moneyReportsChannels = defineChannels({
  reportsPurchases: {
    channel: 'reports:purchases',
    api: 'reports.purchases',
    does: 'reads',
    browsers: 'signed in',
    request: reportDateRangeQuerySchema,
    result: purchasesReportSchema,
  },
  reportsCustomers: {
    channel: 'reports:customers',
    api: 'reports.customers',
    does: 'reads',
    browsers: 'signed in',
    request: reportDateRangeQuerySchema,
    result: customersReportSchema,
  },
  reportsSuppliers: {
    channel: 'reports:suppliers',
    api: 'reports.suppliers',
    does: 'reads',
    browsers: 'signed in',
    request: reportDateRangeQuerySchema,
    result: suppliersReportSchema,
  },
  reportsCash: {
    channel: 'reports:cash',
    api: 'reports.cash',
    does: 'reads',
    browsers: 'signed in',
    request: reportDateRangeQuerySchema,
    result: cashPeriodReportSchema,
  },
  reportsExpenses: {
    channel: 'reports:expenses',
    api: 'reports.expenses',
    does: 'reads',
    browsers: 'signed in',
    request: reportDateRangeQuerySchema,
    result: typed<ExpensesReport>(),
    answeredInPieces: true,
  },
  reportsTax: {
    channel: 'reports:tax',
    api: 'reports.tax',
    does: 'reads',
    browsers: 'signed in',
    request: reportDateRangeQuerySchema,
    result: taxReportSchema,
  },
  reportsBalanceSheet: {
    channel: 'reports:balance-sheet',
    api: 'reports.balanceSheet',
    does: 'reads',
    browsers: 'signed in',
    request: reportDateRangeQuerySchema,
    result: balanceSheetReportSchema,
  },
})
