import { SigningError, XMLError } from '../errors.ts'
import { fail, type Result, succeed } from '../result.ts'
import { QR_PLACEHOLDER } from '../ubl/names.ts'

// Cut and joined, never String.replace: that would read "$" in the inserted text as a pattern.

const QR_START_TAG = '<cbc:EmbeddedDocumentBinaryObject mimeCode="text/plain">'

/** Directly after the root's start tag: any white space would change the hash. */
export function insertUBLExtensions(xml: string, block: string): Result<string, SigningError> {
  const root = xml.indexOf('<Invoice')
  const end = root < 0 ? -1 : xml.indexOf('>', root)
  if (end < 0)
    return fail(
      new SigningError('Cannot insert UBLExtensions: no <Invoice> root tag found', 'insertUBLExtensions'),
    )
  return succeed(xml.slice(0, end + 1) + block + xml.slice(end + 1))
}

export function replaceQrPlaceholder(xml: string, payload: string): Result<string, XMLError> {
  // a note or an invoice number may spell the placeholder too, and they stand earlier
  const at = xml.indexOf(QR_PLACEHOLDER, xml.indexOf(QR_START_TAG + QR_PLACEHOLDER))
  if (at < 0) return fail(new XMLError('QR placeholder not found in invoice XML'))
  return succeed(xml.slice(0, at) + payload + xml.slice(at + QR_PLACEHOLDER.length))
}
