/*
 * Checks files that come with a supplier or a purchase, and describes the stored ones without
 * their content. The size limit is on the Base64 text: 7,000,000 characters hold about 5,250,000
 * bytes.
 */
import { z } from 'zod'
import { recordIdSchema } from './building-blocks.ts'

/** A file sent with a supplier or a purchase, and the stored file when it is fetched again. */
export const procurementAttachmentInputSchema = z.object({
  fileName: z.string('يتكون اسم المرفق من حرف واحد إلى 160 حرفًا.').trim().min(1).max(160),
  mimeType: z.enum(
    ['application/pdf', 'image/png', 'image/jpeg', 'application/xml', 'text/xml'],
    'يجب أن يكون المرفق ملف PDF أو PNG أو JPG أو XML.',
  ),
  dataBase64: z.string().min(1, 'المرفق ملف فارغ.').max(7_000_000),
})
export type ProcurementAttachmentInput = z.infer<typeof procurementAttachmentInputSchema>

/**
 * At most ten files, each with its own limit, so one list may reach 70,000,000 characters of
 * Base64.
 */
export const procurementAttachmentListSchema = z.array(procurementAttachmentInputSchema).max(10)

export const procurementAttachmentSummarySchema = z.object({
  id: recordIdSchema,
  fileName: z.string(),
  mimeType: z.string(),
  sizeBytes: z.int(),
  sha256: z.string(),
})
export type ProcurementAttachmentSummary = z.infer<typeof procurementAttachmentSummarySchema>
