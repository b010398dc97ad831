import { attachmentInputSchema } from '#contract/accounting-entries.ts'
import type { Label } from '#renderer/ui/language.ts'
import { accounting } from '../accounting-labels.ts'
import { dialogLabels } from './dialog-labels.ts'

export const invoiceFileType = attachmentInputSchema.shape.mimeType
const MAX_FILE_BYTES = 5 * 1024 * 1024

/** Why the books would not take this file. The service also compares the content with the type. */
export function invoiceFileFault(file: Pick<File, 'type' | 'size'>): Label | undefined {
  if (!invoiceFileType.safeParse(file.type).success) return accounting.fileType
  if (file.size > MAX_FILE_BYTES) return accounting.fileTooBig
  return file.size === 0 ? dialogLabels.fileEmpty : undefined
}
