import type { AttachmentInput } from '#contract/accounting-entries.ts'
import { refusal } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { hasSignatureOf } from '#main/runtime/index.ts'

const MAX_BYTES = 5 * 1024 * 1024

/** The row of an invoice file, but for its entry. The file stays encoded, because decoding 5 MB would hold the till. */
export function checkAttachment({ fileName, mimeType, dataBase64: data }: AttachmentInput) {
  const sizeBytes = Buffer.byteLength(data, 'base64')
  if (sizeBytes > MAX_BYTES) throw refusal(accountingMessages.invoiceFileTooLarge)
  if (!hasSignatureOf(mimeType, Buffer.from(data.slice(0, 16), 'base64')))
    throw refusal(accountingMessages.invoiceFileOfOtherType)
  return {
    fileName: withoutPathCharacters(fileName).trim().slice(0, 120) || 'invoice',
    mimeType,
    sizeBytes,
    data,
  }
}

export const withoutPathCharacters = (fileName: string): string =>
  fileName.replace(/[\\/:*?"<>|\p{Cc}]/gu, '_')
