/*
 * Makes small attachments for tests, with their content in base64.
 */
import type { ProcurementAttachmentInput } from '#contract/procurement-attachments.ts'

export const PNG = Buffer.from([137, 80, 78, 71, 13, 10, 26, 10, 0])

export const fileOf = (
  mimeType: ProcurementAttachmentInput['mimeType'],
  content: string | Buffer,
  fileName = 'paper',
): ProcurementAttachmentInput => ({ fileName, mimeType, dataBase64: Buffer.from(content).toString('base64') })

/**
 * `padEnd` never shortens, so a size below 5 still gives the whole `%PDF-`.
 */
export const pdfOf = (sizeBytes = 8, fileName = 'invoice.pdf'): ProcurementAttachmentInput =>
  fileOf('application/pdf', '%PDF-'.padEnd(sizeBytes, 'x'), fileName)
