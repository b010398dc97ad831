// Purchase documents and reports that are printed or exported.
import { z } from 'zod'
import { isoDateTimeSchema, recordIdSchema } from './building-blocks.ts'
import { defineChannels, typed } from './channel.ts'
import { procurementMessages } from './messages/procurement-messages.ts'
import { schemaText } from './messages/schema-texts.ts'
import { copiesSchema, printReceiptResultSchema, receiptFormatSchema } from './printing.ts'
import type { ProcurementAttachmentInput } from './procurement-attachments.ts'
import type { TableExportInput } from './table-export.ts'

/**
 * `format` may be left out and no default is filled in, so whoever handles the request has to
 * settle on one.
 */
const purchasePreviewInputSchema = z.object({
  purchaseId: recordIdSchema,
  format: receiptFormatSchema.optional(),
})
export type PurchasePreviewInput = z.infer<typeof purchasePreviewInputSchema>

/**
 * `format` is required here though optional in the request, so a caller who sent none still learns
 * which one the answer has.
 */
const purchasePreviewResultSchema = z.object({ html: z.string(), format: receiptFormatSchema })
export type PurchasePreviewResult = z.infer<typeof purchasePreviewResultSchema>

/**
 * Extends the preview's input, so a field added there is accepted for printing too.
 */
const purchasePrintInputSchema = purchasePreviewInputSchema.extend({ copies: copiesSchema.optional() })
export type PurchasePrintInput = z.infer<typeof purchasePrintInputSchema>

const purchasePrintResultSchema = printReceiptResultSchema
export type PurchasePrintResult = z.infer<typeof purchasePrintResultSchema>

/**
 * Both moments are required and must be in order even when `purchaseId` is given. They are
 * compared as times because texts mislead: "00.5Z" sorts before "00Z", yet is half a second later.
 * The comparison is negated on purpose: an unreadable date parses to NaN, `NaN > x` is false, and
 * the complaint is left to the field's own schema.
 */
export const procurementReportQuerySchema = z
  .object({
    from: isoDateTimeSchema,
    to: isoDateTimeSchema,
    supplierId: recordIdSchema.nullish(),
    productId: recordIdSchema.nullish(),
    /** Only this document, whatever the period. */
    purchaseId: recordIdSchema.nullish(),
    branchName: z.string().trim().max(120).optional(),
    paymentStatus: z.enum(['all', 'paid', 'partial', 'unpaid', 'credit']).default('all'),
  })
  .refine(
    ({ from, to }) => !(Date.parse(from) > Date.parse(to)),
    schemaText(procurementMessages.periodReversed),
  )
/**
 * The type after parsing: `paymentStatus` is always present, even though a caller may omit it.
 */
export type ProcurementReportQuery = z.infer<typeof procurementReportQuerySchema>

/**
 * Previews and attachments are open to signed-in browsers, while printing and exporting are closed
 * to them. The two results given by `typed` name only a TypeScript type, which is gone at run
 * time, so no schema here describes their shape.
 */
export const purchaseDocumentsChannels = defineChannels({
  purchasesPreview: {
    channel: 'purchases:preview',
    api: 'purchases.preview',
    does: 'reads',
    browsers: 'signed in',
    request: purchasePreviewInputSchema,
    result: purchasePreviewResultSchema,
  },
  purchasesPrint: {
    channel: 'purchases:print',
    api: 'purchases.print',
    does: 'writes',
    browsers: 'closed',
    request: purchasePrintInputSchema,
    result: purchasePrintResultSchema,
  },
  purchasesExportData: {
    channel: 'purchases:export-data',
    api: 'purchases.exportData',
    does: 'reads',
    browsers: 'closed',
    request: procurementReportQuerySchema,
    // up to a million cells: "export:table" checks them, in slices, before it writes any
    result: typed<Omit<TableExportInput, 'format'>>(),
    answeredInPieces: true,
  },
  purchasesAttachment: {
    channel: 'purchases:attachment',
    api: 'purchases.attachment',
    does: 'reads',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: typed<ProcurementAttachmentInput>(),
    answeredInPieces: true,
  },
})
