/*
 * Describes how purchases are completed, returned, listed, paid and summed up, as schemas with the
 * types inferred from them. Line and payment inputs extend those of sales, so a change there
 * reaches purchases as well. What a client sends is limited and given defaults here; rules that
 * need stored records, such as how much can still be returned, can't be tested by these schemas.
 * The channel table at the end ties each request to its answer, and one purchase summary serves
 * listing, reading, completing and returning alike.
 */
import { z } from 'zod'
import { isoDateTimeSchema, moneySchema, pageFields, pageOf, recordIdSchema } from './building-blocks.ts'
import { defineChannels } from './channel.ts'
import { searchTextSchema } from './list-fields.ts'
import { formMessages } from './messages/form-messages.ts'
import { schemaText } from './messages/schema-texts.ts'
import {
  procurementAttachmentListSchema,
  procurementAttachmentSummarySchema,
} from './procurement-attachments.ts'
import { requestKeySchema } from './request-key.ts'
import { documentLine, partySchema, paymentSummarySchema } from './sale-record.ts'
import { cartLineInputSchema, paymentInputSchema } from './sales.ts'
import { actorSchema, basisPointsSchema, optionalText } from './shared-fields.ts'
import {
  purchaseKindSchema,
  recordSupplierPaymentInputSchema,
  supplierPaymentMethodSchema,
} from './supplier-accounts.ts'
import { safeSupplierSummarySchema } from './suppliers.ts'

/**
 * A batch day is taken as trimmed text and isn't held against the calendar: " 2026-02-30 " comes
 * out as "2026-02-30". Whoever uses the value must still refuse impossible days. In the summaries
 * the same fields are ISO moments instead.
 */
const batchDaySchema = optionalText(40)

/**
 * `extend` replaces only `method`; the other fields and their limits stay those of a payment in a
 * sale.
 */
const supplierPaymentInputSchema = paymentInputSchema.extend({ method: supplierPaymentMethodSchema })
export type SupplierPaymentInput = z.infer<typeof supplierPaymentInputSchema>

/** Unlike at the till, the unit price is before VAT. */
const purchaseLineInputSchema = cartLineInputSchema.extend({
  vatRecoveryBps: basisPointsSchema.optional(),
  producedAt: batchDaySchema,
  expiresAt: batchDaySchema,
  batchNumber: optionalText(60),
})
export type PurchaseLineInput = z.infer<typeof purchaseLineInputSchema>

/** An idempotency key, made by the client once per document: a request sent twice is recorded once. */
const requestKey = requestKeySchema.optional()

/**
 * The supplier can come as an id or as a name. With neither, the refinement puts its message at
 * `supplierId`, so a form can show it beside that field; " Tea House " alone passes and becomes
 * "Tea House". A purchase needs 1 to 500 lines but no payment: a missing `payments` becomes an
 * empty list and a missing `purchaseDiscount` becomes 0. Two lines may name the same product, and
 * payments aren't compared with the total here.
 */
export const completePurchaseInputSchema = z
  .object({
    requestKey,
    supplierInvoiceNumber: z.string().trim().max(120).optional(),
    invoiceDate: isoDateTimeSchema.optional(),
    receivedAt: isoDateTimeSchema.optional(),
    dueAt: isoDateTimeSchema.nullish(),
    branchName: z.string().trim().max(120).optional(),
    warehouseName: z.string().trim().max(120).optional(),
    additionalCost: moneySchema.optional(),
    additionalTax: moneySchema.optional(),
    additionalVatRecoveryBps: basisPointsSchema.optional(),
    attachments: procurementAttachmentListSchema.optional(),
    supplierId: recordIdSchema.optional(),
    /** Of an active supplier, where no id is given. */
    supplierName: z.string().trim().min(1).max(120).optional(),
    lines: z.array(purchaseLineInputSchema).min(1).max(500),
    purchaseDiscount: moneySchema.default(0),
    payments: z.array(supplierPaymentInputSchema).max(10).default([]),
    notes: optionalText(500),
  })
  .refine(purchase => purchase.supplierId !== undefined || purchase.supplierName, {
    path: ['supplierId'],
    message: schemaText(formMessages.supplierMissing),
  })
/**
 * The type after parsing, so `purchaseDiscount` and `payments` are always present, while
 * `supplierId` may still be undefined if a name was given.
 */
export type CompletePurchaseInput = z.infer<typeof completePurchaseInputSchema>

/**
 * Lines name a product and a whole quantity from 1 to 10,000, with no price and no reference to a
 * line of the original. A product that isn't returned is left out, since 0 is refused. Whether
 * that many can still be returned depends on the stored purchase and isn't decided here.
 */
const createPurchaseReturnInputSchema = z.object({
  requestKey,
  reason: z.string().trim().max(500).optional(),
  supplierCreditNoteNumber: z.string().trim().max(120).optional(),
  originalPurchaseId: recordIdSchema,
  lines: z
    .array(z.object({ productId: recordIdSchema, quantity: z.int().min(1).max(10_000) }))
    .min(1)
    .max(500),
  notes: optionalText(500),
})
export type CreatePurchaseReturnInput = z.infer<typeof createPurchaseReturnInputSchema>

/**
 * After parsing, `supplierId` is either an id or null, never undefined, and a query without
 * filters has an empty search and the kind "all".
 */
const purchaseListQuerySchema = z.object({
  search: searchTextSchema.default(''),
  supplierId: recordIdSchema.nullable().default(null),
  kind: z.enum(['all', 'purchase', 'return']).default('all'),
  ...pageFields,
})
export type PurchaseListQuery = z.infer<typeof purchaseListQuerySchema>

/**
 * With 10 bought and 3 taken back, `returnableQuantity` is 7. The place of the spread matters: a
 * key in `documentLine` would replace one of the same name above it, and the batch fields below
 * would replace one from `documentLine`.
 */
const purchaseLineSummarySchema = z.object({
  /** Bought, less what completed returns took back. */
  returnableQuantity: z.int().min(0).optional(),
  productBarcode: z.string().nullish(),
  unitName: z.string().nullish(),
  vatRecoveryBps: z.int().optional(),
  recoverableTax: z.number().optional(),
  inventoryCost: z.number().optional(),
  ...documentLine,
  producedAt: isoDateTimeSchema.nullish(),
  expiresAt: isoDateTimeSchema.nullish(),
  batchNumber: z.string().nullish(),
})
export type PurchaseLineSummary = z.infer<typeof purchaseLineSummarySchema>

const supplierPaymentSummarySchema = paymentSummarySchema.extend({
  method: supplierPaymentMethodSchema,
})
export type SupplierPaymentSummary = z.infer<typeof supplierPaymentSummarySchema>

/** A purchase, or a return of one. */
const safePurchaseSummarySchema = z.object({
  /** The supplier as it was when the purchase was completed. */
  supplierSnapshot: safeSupplierSummarySchema.nullish(),
  supplierInvoiceNumber: z.string().nullish(),
  invoiceDate: isoDateTimeSchema.nullish(),
  receivedAt: isoDateTimeSchema.nullish(),
  dueAt: isoDateTimeSchema.nullish(),
  branchName: z.string().nullish(),
  warehouseName: z.string().nullish(),
  additionalCost: z.number().optional(),
  additionalTax: z.number().optional(),
  additionalRecoverableTax: z.number().optional(),
  returnReason: z.string().nullish(),
  supplierCreditNoteNumber: z.string().nullish(),
  accountingEntryNumber: z.int().nullish(),
  attachments: z.array(procurementAttachmentSummarySchema).optional(),
  id: recordIdSchema,
  invoiceNumber: z.string().nullable(),
  status: z.enum(['completed', 'cancelled']),
  kind: purchaseKindSchema,
  supplier: partySchema,
  actor: actorSchema,
  originalPurchaseId: recordIdSchema.nullable(),
  subtotal: z.number(),
  discount: z.number(),
  tax: z.number(),
  total: z.number(),
  /** With what the supplier's account has settled, so it can differ from the sum of `payments`. */
  amountPaid: z.number(),
  balanceDue: z.number(),
  notes: z.string().nullable(),
  lines: z.array(purchaseLineSummarySchema),
  payments: z.array(supplierPaymentSummarySchema),
  createdAt: isoDateTimeSchema,
  completedAt: isoDateTimeSchema.nullable(),
})
/**
 * `kind` tells a purchase from a return, but the schema doesn't tie other fields to it:
 * `originalPurchaseId` can be null and `returnReason` null or absent for either, so check before
 * use.
 */
export type SafePurchaseSummary = z.infer<typeof safePurchaseSummarySchema>

/**
 * Each item is a full summary with its lines and payments, so a new required field there must be
 * supplied by the list too.
 */
const purchaseListResultSchema = pageOf(safePurchaseSummarySchema)
export type PurchaseListResult = z.infer<typeof purchaseListResultSchema>

const purchaseCompleteResultSchema = z.object({
  purchase: safePurchaseSummarySchema,
  receiptText: z.string(),
})
export type PurchaseCompleteResult = z.infer<typeof purchaseCompleteResultSchema>

/**
 * Counts are whole numbers; the amounts may have fractions and aren't bound to be positive.
 */
const purchaseReportSummarySchema = z.object({
  purchaseCount: z.int(),
  returnCount: z.int(),
  totalPurchases: z.number(),
  totalReturns: z.number(),
  totalPaid: z.number(),
  totalOutstanding: z.number(),
})
export type PurchaseReportSummary = z.infer<typeof purchaseReportSummarySchema>

/**
 * Completing and returning carry their idempotency key inside the payload, as `requestKey`;
 * recording a payment is marked `takesKey` instead, so don't swap the flags without moving the
 * key. Offered prices take at most 100 ids, and an empty list is valid. Their answer is keyed by
 * product id, so an id sent twice has one entry. The report takes no request, so a caller can't
 * choose a period for it.
 */
export const purchasesChannels = defineChannels({
  purchasesList: {
    channel: 'purchases:list',
    api: 'purchases.list',
    does: 'reads',
    browsers: 'signed in',
    request: purchaseListQuerySchema,
    result: purchaseListResultSchema,
  },
  purchasesGet: {
    channel: 'purchases:get',
    api: 'purchases.get',
    does: 'reads',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safePurchaseSummarySchema,
  },
  purchasesComplete: {
    channel: 'purchases:complete',
    api: 'purchases.complete',
    does: 'writes',
    browsers: 'signed in',
    keyInPayload: true,
    request: completePurchaseInputSchema,
    result: purchaseCompleteResultSchema,
  },
  purchasesReturn: {
    channel: 'purchases:return',
    api: 'purchases.createReturn',
    does: 'writes',
    browsers: 'signed in',
    keyInPayload: true,
    request: createPurchaseReturnInputSchema,
    result: safePurchaseSummarySchema,
  },
  purchasesRecordPayment: {
    channel: 'purchases:record-payment',
    api: 'purchases.recordPayment',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    request: recordSupplierPaymentInputSchema,
    result: safeSupplierSummarySchema,
  },
  purchasesOfferedPrices: {
    channel: 'purchases:offered-prices',
    api: 'purchases.offeredPrices',
    does: 'reads',
    isLookUp: true,
    browsers: 'signed in',
    /** Of products. */
    request: z.array(recordIdSchema).max(100),
    /** Before VAT, by product id; 0 where none is known. */
    result: z.record(recordIdSchema, z.number()),
  },
  purchasesReport: {
    channel: 'purchases:report',
    api: 'purchases.report',
    does: 'reads',
    browsers: 'signed in',
    result: purchaseReportSummarySchema,
  },
})
