// What the shop owes its suppliers: payments, purchase history, statement and totals.
import { z } from 'zod'
import { isoDateTimeSchema, moneySchema, pageFields, pageOf, recordIdSchema } from './building-blocks.ts'
import { defineChannels, typed } from './channel.ts'
import { customerPaymentMethodSchema } from './customers.ts'
import { optionalText, statementLine, statementTotals } from './shared-fields.ts'
import { safeSupplierSummarySchema } from './suppliers.ts'

/**
 * This is the customer schema itself, not a copy, so a method added or removed there changes
 * supplier payments as well.
 */
export const supplierPaymentMethodSchema = customerPaymentMethodSchema
export type SupplierPaymentMethod = z.infer<typeof supplierPaymentMethodSchema>

/**
 * purchaseId may be missing or null, and both pass. The check covers the form of each field;
 * whether the ids belong together can't be told from the input alone.
 */
export const recordSupplierPaymentInputSchema = z.object({
  supplierId: recordIdSchema,
  /** Without a purchase the payment goes against the supplier's balance. */
  purchaseId: recordIdSchema.nullish(),
  method: supplierPaymentMethodSchema,
  amount: moneySchema,
  reference: optionalText(120),
})
export type RecordSupplierPaymentInput = z.infer<typeof recordSupplierPaymentInputSchema>

/**
 * The page fields are spread in, so they lie beside supplierId in one flat object.
 */
const supplierPurchaseHistoryQuerySchema = z.object({ supplierId: recordIdSchema, ...pageFields })
export type SupplierPurchaseHistoryQuery = z.infer<typeof supplierPurchaseHistoryQuerySchema>

/**
 * Payments have no place in this list. The statement does show them, so its entries carry an enum
 * of their own with 'payment' as a third kind.
 */
export const purchaseKindSchema = z.enum(['purchase', 'return'])
export type PurchaseKind = z.infer<typeof purchaseKindSchema>

/**
 * The amounts are plain numbers because a return needs a negative balanceDue. invoiceNumber and
 * completedAt may be null but not absent.
 */
const supplierPurchaseHistoryItemSchema = z.object({
  id: recordIdSchema,
  invoiceNumber: z.string().nullable(),
  kind: purchaseKindSchema,
  total: z.number(),
  amountPaid: z.number(),
  /** Net of returns; negative for a return. */
  balanceDue: z.number(),
  completedAt: isoDateTimeSchema.nullable(),
})
export type SupplierPurchaseHistoryItem = z.infer<typeof supplierPurchaseHistoryItemSchema>

const supplierPurchaseHistoryResultSchema = pageOf(supplierPurchaseHistoryItemSchema)
export type SupplierPurchaseHistoryResult = z.infer<typeof supplierPurchaseHistoryResultSchema>

/**
 * The fields of statementLine come from the shared module, so a change there reaches this
 * statement too.
 */
const supplierStatementEntrySchema = z.object({
  id: recordIdSchema,
  kind: z.enum(['purchase', 'return', 'payment']),
  ...statementLine,
})

/**
 * Serves only to derive the type below: suppliersStatement names its result with typed(), not with
 * this schema. A field changed here changes what the compiler expects of the answer.
 */
const supplierStatementSummarySchema = z.object({
  supplier: safeSupplierSummarySchema,
  entries: z.array(supplierStatementEntrySchema),
  ...statementTotals,
})
export type SupplierStatementSummary = z.infer<typeof supplierStatementSummarySchema>

/**
 * The three counts must be whole numbers, while the outstanding total may have a fraction and has
 * no lower bound.
 */
export const supplierReportSummarySchema = z.object({
  supplierCount: z.int(),
  activeCount: z.int(),
  totalOutstanding: z.number(),
  suppliersWithBalance: z.int(),
})
export type SupplierReportSummary = z.infer<typeof supplierReportSummarySchema>

/**
 * Recording a payment is the one write among these channels and the one with takesKey; it answers
 * with the supplier's summary, balance included. suppliersReport takes no request, so it has no
 * schema for one.
 */
export const supplierAccountsChannels = defineChannels({
  suppliersRecordPayment: {
    channel: 'suppliers:record-payment',
    api: 'suppliers.recordPayment',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    request: recordSupplierPaymentInputSchema,
    result: safeSupplierSummarySchema,
  },
  suppliersPurchaseHistory: {
    channel: 'suppliers:purchase-history',
    api: 'suppliers.purchaseHistory',
    does: 'reads',
    browsers: 'signed in',
    request: supplierPurchaseHistoryQuerySchema,
    result: supplierPurchaseHistoryResultSchema,
  },
  suppliersStatement: {
    channel: 'suppliers:statement',
    api: 'suppliers.statement',
    does: 'reads',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: typed<SupplierStatementSummary>(),
    answeredInPieces: true,
  },
  suppliersReport: {
    channel: 'suppliers:report',
    api: 'suppliers.report',
    does: 'reads',
    browsers: 'signed in',
    result: supplierReportSummarySchema,
  },
})
