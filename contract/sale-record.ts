import { z } from 'zod'
import { isoDateTimeSchema, recordIdSchema } from './building-blocks.ts'
import { vatCategorySchema } from './products.ts'
import { actorSchema } from './shared-fields.ts'

export const saleTypeSchema = z.enum(['cash', 'credit'])
export type SaleType = z.infer<typeof saleTypeSchema>
/** "credit" is the part left on the customer's account. */
export const paymentMethodSchema = z.enum(['cash', 'card', 'credit'])
export type PaymentMethod = z.infer<typeof paymentMethodSchema>
const saleStatusSchema = z.enum(['suspended', 'completed', 'cancelled'])
export type SaleStatus = z.infer<typeof saleStatusSchema>
const saleKindSchema = z.enum(['sale', 'return', 'debit'])
export type SaleKind = z.infer<typeof saleKindSchema>

/** The other side of a document: a customer or a supplier. */
export const partySchema = z.object({ id: recordIdSchema, name: z.string() })

const saleLineModifierSummarySchema = z.object({
  // null: free text that the cashier added
  optionId: recordIdSchema.nullable(),
  name: z.string(),
  nameAr: z.string().nullish(),
  quantity: z.int(),
  unitPrice: z.number(),
})

/** One line of a sale or a purchase. */
export const documentLine = {
  id: recordIdSchema,
  productId: recordIdSchema,
  productSku: z.string(),
  productName: z.string(),
  quantity: z.int(),
  unitPrice: z.number(),
  discount: z.number(),
  taxRate: z.number(),
  tax: z.number(),
  lineTotal: z.number(),
}

const saleLineSummarySchema = z.object({
  ...documentLine,
  // as it was when sold, like the main name
  productNameAr: z.string().nullish(),
  taxCategory: vatCategorySchema.default('S'),
  taxExemptionCode: z.string().nullable().default(null),
  modifiers: z.array(saleLineModifierSummarySchema).default([]),
})
export type SaleLineSummary = z.infer<typeof saleLineSummarySchema>

export const paymentSummarySchema = z.object({
  id: recordIdSchema,
  method: paymentMethodSchema,
  amount: z.number(),
  reference: z.string().nullable(),
  createdAt: isoDateTimeSchema,
})

/** A sale, a return or a debit note, as every sales request answers it. */
export const safeSaleSummarySchema = z.object({
  id: recordIdSchema,
  invoiceNumber: z.string().nullable(),
  status: saleStatusSchema,
  kind: saleKindSchema.default('sale'),
  saleType: saleTypeSchema,
  cashier: actorSchema,
  customer: partySchema.nullable(),
  originalSaleId: recordIdSchema.nullish(),
  returnReason: z.string().nullish(),
  subtotal: z.number(),
  discount: z.number(),
  tax: z.number(),
  total: z.number(),
  amountPaid: z.number(),
  change: z.number(),
  notes: z.string().nullable(),
  suspendedLabel: z.string().nullable(),
  templateLayout: z.string().nullable(),
  invoiceKind: z.string().nullable(),
  lines: z.array(saleLineSummarySchema),
  payments: z.array(paymentSummarySchema),
  createdAt: isoDateTimeSchema,
  completedAt: isoDateTimeSchema.nullable(),
  /** Cash of an online order that no shift counts. */
  isCashOutsideShifts: z.boolean().optional(),
})
export type SafeSaleSummary = z.infer<typeof safeSaleSummarySchema>
