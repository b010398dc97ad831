/*
 * Declares what can be asked about returns and what comes back: searches for a sale or purchase
 * that could be returned, a paged list of returns already made, and their totals. The schemas are
 * used at run time by the channels below, and the types inferred from them keep callers in step.
 * All four channels only read.
 */
import { z } from 'zod'
import { isoDateTimeSchema, pageFields, pageOf, recordIdSchema } from './building-blocks.ts'
import { defineChannels } from './channel.ts'
import { searchTextSchema } from './list-fields.ts'
import { partySchema, saleTypeSchema } from './sale-record.ts'

/**
 * A limit left out becomes 25; 0, 51 or null is refused rather than clamped. Both searches share
 * this query, so a change here reaches sales and purchases alike.
 */
const returnSearchQuerySchema = z.object({
  search: searchTextSchema.default(''),
  limit: z.int().min(1).max(50).default(25),
})
export type ReturnSearchQuery = z.infer<typeof returnSearchQuerySchema>

/**
 * "all" exists only as a filter: a listed record is either "sale" or "purchase".
 */
const returnListQuerySchema = z.object({
  search: searchTextSchema.default(''),
  kind: z.enum(['all', 'sale', 'purchase']).default('all'),
  ...pageFields,
})
export type ReturnListQuery = z.infer<typeof returnListQuerySchema>

/**
 * The customer may be null here, but the key must be present; a purchase always needs its
 * supplier.
 */
const returnableSaleSummarySchema = z.object({
  id: recordIdSchema,
  invoiceNumber: z.string().nullable(),
  saleType: saleTypeSchema,
  customer: partySchema.nullable(),
  total: z.number(),
  completedAt: isoDateTimeSchema.nullable(),
})
export type ReturnableSaleSummary = z.infer<typeof returnableSaleSummarySchema>

const returnablePurchaseSummarySchema = z.object({
  id: recordIdSchema,
  invoiceNumber: z.string().nullable(),
  supplier: partySchema,
  total: z.number(),
  completedAt: isoDateTimeSchema.nullable(),
})
export type ReturnablePurchaseSummary = z.infer<typeof returnablePurchaseSummarySchema>

/**
 * One row shape for both kinds. Since partyName can't be null, a sale without a customer still
 * needs some text there.
 */
const returnRecordSummarySchema = z.object({
  id: recordIdSchema,
  kind: z.enum(['sale', 'purchase']),
  invoiceNumber: z.string().nullable(),
  originalInvoiceNumber: z.string().nullable(),
  partyName: z.string(),
  total: z.number(),
  reason: z.string().nullable(),
  actorName: z.string(),
  completedAt: isoDateTimeSchema.nullable(),
})
export type ReturnRecordSummary = z.infer<typeof returnRecordSummarySchema>

const returnListResultSchema = pageOf(returnRecordSummarySchema)
export type ReturnListResult = z.infer<typeof returnListResultSchema>

/**
 * With no returns at all the sums must be 0, as null and NaN fail.
 */
const returnReportSummarySchema = z.object({
  saleReturnCount: z.int(),
  purchaseReturnCount: z.int(),
  totalSaleReturns: z.number(),
  totalPurchaseReturns: z.number(),
})
export type ReturnReportSummary = z.infer<typeof returnReportSummarySchema>

export const returnsChannels = defineChannels({
  returnsSearchSales: {
    channel: 'returns:search-sales',
    api: 'returns.searchSales',
    does: 'reads',
    browsers: 'signed in',
    request: returnSearchQuerySchema,
    result: z.array(returnableSaleSummarySchema),
  },
  returnsSearchPurchases: {
    channel: 'returns:search-purchases',
    api: 'returns.searchPurchases',
    does: 'reads',
    browsers: 'signed in',
    request: returnSearchQuerySchema,
    result: z.array(returnablePurchaseSummarySchema),
  },
  returnsList: {
    channel: 'returns:list',
    api: 'returns.list',
    does: 'reads',
    browsers: 'signed in',
    request: returnListQuerySchema,
    result: returnListResultSchema,
  },
  returnsReport: {
    channel: 'returns:report',
    api: 'returns.report',
    does: 'reads',
    browsers: 'signed in',
    result: returnReportSummarySchema,
  },
})
