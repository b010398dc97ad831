import type { ProcurementAttachmentInput } from '#contract/procurement-attachments.ts'
import { hasSignatureOf } from '#main/runtime/index.ts'

/** A document type could make whoever opens the file load other files, or expand entities without end. */
function isPlainXml(bytes: Buffer): boolean {
  // trimStart takes the byte-order mark too
  const text = bytes.toString('utf8').trimStart()
  return text.startsWith('<') && !bytes.includes(0) && !/<!(?:DOCTYPE|ENTITY)/i.test(text)
}

export const matchesMimeType = (bytes: Buffer, mimeType: ProcurementAttachmentInput['mimeType']): boolean =>
  mimeType === 'application/xml' || mimeType === 'text/xml'
    ? isPlainXml(bytes)
    : hasSignatureOf(mimeType, bytes)
