/** What the QR code of a document says while it has no signed e-invoice. */
interface Phase1QrFields {
  readonly sellerName: string
  readonly vatNumber: string
  readonly timestamp: string
  readonly totalIncludingVat: string
  readonly vatTotal: string
}

export const money2 = (amount: number): string => (Number.isFinite(amount) ? amount.toFixed(2) : '0.00')

export const buildUnsignedQrFields = (sale: {
  readonly sellerName: string
  readonly vatNumber: string
  readonly timestamp: string
  readonly total: number
  readonly tax: number
}): Phase1QrFields => ({
  sellerName: sale.sellerName.trim() || '-',
  vatNumber: sale.vatNumber.trim() || '-',
  timestamp: sale.timestamp,
  totalIncludingVat: money2(sale.total),
  vatTotal: money2(sale.tax),
})

/** Tag, length, value. The length is one byte, unlike the BER length in a signed invoice's code. */
export function encodeField(tag: number, text: string): Uint8Array {
  const bytes = new TextEncoder().encode(text)
  if (bytes.length > 255) throw new Error(`ZATCA_TLV_TOO_LONG: tag ${tag} exceeds 255 bytes`)
  return Uint8Array.of(tag, bytes.length, ...bytes)
}

// a shop's browser may be too old for `Uint8Array.toBase64`
const bytesToBase64 = (bytes: Uint8Array): string =>
  btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''))

/** The values under the tags 1, 2, 3 and so on, as the Base64 text that the QR code holds. */
export const encodeQrFields = (values: readonly string[]): string =>
  bytesToBase64(Uint8Array.from(values.flatMap((value, index) => [...encodeField(index + 1, value)])))

export const buildPhase1QrBase64 = (fields: Phase1QrFields): string =>
  encodeQrFields([
    fields.sellerName,
    fields.vatNumber,
    fields.timestamp,
    fields.totalIncludingVat,
    fields.vatTotal,
  ])
