import type { AttachmentInput } from '#contract/accounting-entries.ts'
import { refused } from '../refuse.ts'

const MAX_BYTES = 5 * 1024 * 1024

/** What the first 12 bytes of a file say about its type. */
const CONTENT_CHECKS: Readonly<Record<AttachmentInput['mimeType'], (start: string) => boolean>> = {
  'application/pdf': start => start.startsWith('%PDF-'),
  'image/png': start => start.startsWith('\x89PNG\r\n\x1a\n'),
  'image/jpeg': start => start.startsWith('\xff\xd8\xff'),
  'image/webp': start => start.startsWith('RIFF') && start.slice(8) === 'WEBP',
}

/** The row of an invoice file, but for its entry. The file stays encoded, because decoding 5 MB would hold the till. */
export function checkAttachment({ fileName, mimeType, dataBase64: data }: AttachmentInput) {
  const sizeBytes = Buffer.byteLength(data, 'base64')
  if (sizeBytes > MAX_BYTES) throw refused('The invoice file is larger than 5 MB.')
  const start = Buffer.from(data.slice(0, 16), 'base64').toString('latin1')
  if (!CONTENT_CHECKS[mimeType](start)) throw refused('The invoice file content does not match its type.')
  return {
    fileName: withoutPathCharacters(fileName).trim().slice(0, 120) || 'invoice',
    ...{ mimeType, sizeBytes, data },
  }
}

export const withoutPathCharacters = (fileName: string): string =>
  fileName.replace(/[\\/:*?"<>|\p{Cc}]/gu, '_')
