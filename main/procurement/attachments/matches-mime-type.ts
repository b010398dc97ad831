import type { ProcurementAttachmentInput } from '#contract/procurement-attachments.ts'

const startsWith = (signature: Buffer) => (bytes: Buffer) =>
  bytes.subarray(0, signature.length).equals(signature)

/** A document type could make whoever opens the file load other files, or expand entities without end. */
function isPlainXml(bytes: Buffer): boolean {
  // trimStart takes the byte-order mark too
  const text = bytes.toString('utf8').trimStart()
  return text.startsWith('<') && !bytes.includes(0) && !/<!(?:DOCTYPE|ENTITY)/i.test(text)
}

const CONTENT_CHECKS = {
  'application/pdf': startsWith(Buffer.from('%PDF-')),
  'image/png': startsWith(Buffer.from([137, 80, 78, 71, 13, 10, 26, 10])),
  'image/jpeg': startsWith(Buffer.from([255, 216, 255])),
  'application/xml': isPlainXml,
  'text/xml': isPlainXml,
}

export const matchesMimeType = (bytes: Buffer, mimeType: ProcurementAttachmentInput['mimeType']): boolean =>
  CONTENT_CHECKS[mimeType](bytes)
