import { z } from 'zod'
import { moneySchema, recordIdSchema } from './building-blocks.ts'
import { SALE_NOTES_MAX_LENGTH } from './sale-notes.ts'
import { paymentMethodSchema } from './sale-record.ts'
import { optionalText } from './shared-fields.ts'

const reasonSchema = z.string().trim().min(1).max(240)

/** "credit" goes back to the customer's account. */
const saleRefundMethodSchema = z.enum(['cash', 'card', 'credit'])
export type SaleRefundMethod = z.infer<typeof saleRefundMethodSchema>

const returnedLinesSchema = z
  .array(z.object({ productId: recordIdSchema, quantity: z.int().min(1).max(10_000) }))
  .max(500)

export const createSaleReturnInputSchema = z.object({
  originalSaleId: recordIdSchema,
  lines: returnedLinesSchema.min(1),
  reason: reasonSchema,
  refundMethod: saleRefundMethodSchema,
  /** What is still owed for the sale comes off the customer's debt, and only the rest goes back as `refundMethod` says. */
  owedFirst: z.boolean().optional(),
  refundAmount: moneySchema.optional(),
  notes: optionalText(SALE_NOTES_MAX_LENGTH),
})
export type CreateSaleReturnInput = z.infer<typeof createSaleReturnInputSchema>

export const quoteSaleReturnInputSchema = z.object({
  originalSaleId: recordIdSchema,
  /** The goods chosen so far, so there may be none yet. */
  lines: returnedLinesSchema,
})
export type QuoteSaleReturnInput = z.infer<typeof quoteSaleReturnInputSchema>

export const saleReturnQuoteSchema = z.object({
  /** What the return would give back. */
  total: z.number(),
  /** How the sale was paid, without change; "credit" is what went on the customer's account. */
  paid: z.array(z.object({ method: paymentMethodSchema, amount: z.number() })),
  /** What the customer still owes for the sale; a return lowers that first. */
  owed: z.number(),
  /** How the rest can go back; only "credit" when there is none. */
  refundMethods: z.array(saleRefundMethodSchema),
  /** The one of them that fits how the sale was paid. */
  refundMethod: saleRefundMethodSchema,
  /** What earlier returns have left of each product. */
  returnable: z.record(z.string(), z.int()),
  /** Whether a shift of the acting user would count the refund. */
  isInShift: z.boolean(),
})
export type SaleReturnQuote = z.infer<typeof saleReturnQuoteSchema>

export const createDebitNoteInputSchema = z.object({
  originalSaleId: recordIdSchema,
  lines: z
    .array(z.object({ productId: recordIdSchema, amount: moneySchema }))
    .min(1)
    .max(500),
  reason: reasonSchema,
  paymentMethod: paymentMethodSchema,
  notes: optionalText(SALE_NOTES_MAX_LENGTH),
})
export type CreateDebitNoteInput = z.infer<typeof createDebitNoteInputSchema>
