const QR_REFERENCE = /<cbc:ID(?:\s[^<>]*)?>\s*QR\s*<\/cbc:ID>/
const EMBEDDED_TEXT = /<cbc:EmbeddedDocumentBinaryObject(?:\s[^<>]*)?(?<!\/)>\s*([^<\s][^<]*)/

/** The QR payload of an invoice. A cleared invoice carries the authority's own, and that is the one to print. */
export function extractQrFromInvoiceXml(xmlBase64: string): string | null {
  const xml = Buffer.from(xmlBase64, 'base64').toString()
  const reference = xml.search(QR_REFERENCE)
  return reference < 0 ? null : (EMBEDDED_TEXT.exec(xml.slice(reference))?.[1]?.trim() ?? null)
}
