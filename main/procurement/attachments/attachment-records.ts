import { hash } from 'node:crypto'
import { refusal } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import {
  type ProcurementAttachmentInput,
  procurementAttachmentInputSchema,
} from '#contract/procurement-attachments.ts'
import { hasSignatureOf, inSlices } from '#main/runtime/index.ts'

export const MAX_ATTACHMENTS = 10
const MAX_BYTES = 5 * 1024 * 1024

export interface AttachmentRecord extends ProcurementAttachmentInput {
  readonly sizeBytes: number
  readonly sha256: string
}

/**
 * Checks the files of a request and returns their rows; the first bad file refuses them all. Other requests run
 * between two files, so await this before the transaction and read nothing ahead of it that must still hold.
 */
export async function attachmentRecords(
  files: readonly ProcurementAttachmentInput[] = [],
): Promise<AttachmentRecord[]> {
  if (files.length > MAX_ATTACHMENTS) throw refusal(procurementMessages.tooManyAttachments)
  const records: AttachmentRecord[] = []
  for await (const slice of inSlices(files, 1)) records.push(...slice.map(attachmentRecord))
  return records
}

function attachmentRecord(file: ProcurementAttachmentInput): AttachmentRecord {
  const { data } = procurementAttachmentInputSchema.safeParse(file)
  if (!data) throw refusal(procurementMessages.attachmentInvalid)
  const { fileName, mimeType, dataBase64 } = data
  // Buffer.from would skip whatever isn't Base64
  if (!isStrictBase64(dataBase64)) throw refusal(procurementMessages.attachmentEncoding)
  const bytes = Buffer.from(dataBase64, 'base64')
  if (bytes.length > MAX_BYTES) throw refusal(procurementMessages.attachmentTooLarge)
  if (!matchesMimeType(bytes, mimeType)) throw refusal(procurementMessages.attachmentContent)
  return {
    fileName: withoutPathCharacters(fileName),
    mimeType,
    sizeBytes: bytes.length,
    sha256: hash('sha256', bytes, 'hex'),
    dataBase64,
  }
}

// not one pattern for alphabet and padding: on a real file that takes nine times as long
function isStrictBase64(text: string): boolean {
  const padding = text.includes('=') ? text.slice(text.indexOf('=')) : ''
  return text.length % 4 === 0 && ['', '=', '=='].includes(padding) && !/[^A-Za-z0-9+/=]/.test(text)
}

/** A document type could make whoever opens the file load other files, or expand entities without end. */
function isPlainXml(bytes: Buffer): boolean {
  // trimStart takes the byte-order mark too
  const text = bytes.toString('utf8').trimStart()
  return text.startsWith('<') && !bytes.includes(0) && !/<!(?:DOCTYPE|ENTITY)/i.test(text)
}

const matchesMimeType = (bytes: Buffer, mimeType: ProcurementAttachmentInput['mimeType']): boolean =>
  mimeType === 'application/xml' || mimeType === 'text/xml'
    ? isPlainXml(bytes)
    : hasSignatureOf(mimeType, bytes)

// the name is offered again when the file is saved
const withoutPathCharacters = (fileName: string): string =>
  Array.from(fileName, letter => (letter < ' ' || letter === '/' || letter === '\\' ? '_' : letter)).join('')
