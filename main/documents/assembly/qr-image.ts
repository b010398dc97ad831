import type { DocumentCompany } from '#common/documents/document-input.ts'
import { buildPhase1QrBase64, buildUnsignedQrFields } from '#common/documents/phase1-qr.ts'
import { generateQRDataURL, unwrap } from '#main/einvoice/index.ts'
import { attempt } from '#main/runtime/index.ts'

/** The code holds the Base64 text of the payload, not its bytes. */
const imageOf = (payload: string): string =>
  unwrap(generateQRDataURL(payload, { errorCorrectionLevel: 'M', width: 480, margin: 1 }))

export const signedQrDataUrl = (payload: string): string | undefined =>
  attempt('documents.qr', () => imageOf(payload))

/** The phase-1 code, for a document without a signed e-invoice. */
export function buildUnsignedQrDataUrl(
  company: DocumentCompany,
  sale: { readonly timestamp: string; readonly total: number; readonly tax: number },
): string | undefined {
  const sellerName = company.legalName || company.name
  const vatNumber = company.vatNumber || company.taxId || ''
  return attempt('documents.qr', () =>
    imageOf(buildPhase1QrBase64(buildUnsignedQrFields({ ...sale, sellerName, vatNumber }))),
  )
}
