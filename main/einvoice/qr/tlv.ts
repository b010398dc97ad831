/*
 * Packs the fields of an invoice into the payload of its QR code. `generateTLVString` writes them
 * in ascending order of their tags, each as tag, length and value through `tlvEncode`, and turns
 * the joined bytes into Base64.
 */
import { encodeLength } from '../asn1/der-writer.ts'

const TLV_TAGS = {
  SELLER_NAME: 1,
  VAT_NUMBER: 2,
  TIMESTAMP: 3,
  INVOICE_TOTAL: 4,
  VAT_TOTAL: 5,
  INVOICE_HASH: 6,
  DIGITAL_SIGNATURE: 7,
  PUBLIC_KEY: 8,
  CERTIFICATE_SIGNATURE: 9,
} as const

/** The last four are Base64. */
interface QRData {
  readonly sellerName: string
  readonly vatNumber: string
  readonly timestamp: string
  /**
   * Amounts arrive as finished text and are written unchanged.
   */
  readonly invoiceTotal: string
  readonly vatTotal: string
  readonly invoiceHash: string
  readonly digitalSignature: string
  readonly publicKey: string
  readonly certificateSignature: string
}

export const formatQrTimestamp = (issueDate: string, issueTime: string): string => `${issueDate}T${issueTime}`

function encodeBerLength(count: number): Buffer {
  // 65,535 still fits as `82 ff ff`; one byte more throws before anything is written.
  if (count > 0xffff) throw new RangeError(`TLV value is ${count} bytes; BER length supports at most 65535`)
  return encodeLength(count)
}

export function tlvEncode(tag: number, value: string | Uint8Array): Buffer {
  // Text becomes UTF-8 first, so the length counts bytes: one Arabic letter such as "ع" has length
  // 2.
  const bytes = Buffer.from(value)
  return Buffer.concat([Buffer.of(tag), encodeBerLength(bytes.length), bytes])
}

/** What an invoice's QR code says, in Base64. */
export const generateTLVString = (data: QRData): string =>
  Buffer.concat([
    tlvEncode(TLV_TAGS.SELLER_NAME, data.sellerName),
    tlvEncode(TLV_TAGS.VAT_NUMBER, data.vatNumber),
    tlvEncode(TLV_TAGS.TIMESTAMP, data.timestamp),
    tlvEncode(TLV_TAGS.INVOICE_TOTAL, data.invoiceTotal),
    tlvEncode(TLV_TAGS.VAT_TOTAL, data.vatTotal),
    // the authority wants these two as their Base64 text, and the next two as bytes
    tlvEncode(TLV_TAGS.INVOICE_HASH, data.invoiceHash),
    tlvEncode(TLV_TAGS.DIGITAL_SIGNATURE, data.digitalSignature),
    tlvEncode(TLV_TAGS.PUBLIC_KEY, Buffer.from(data.publicKey, 'base64')),
    tlvEncode(TLV_TAGS.CERTIFICATE_SIGNATURE, Buffer.from(data.certificateSignature, 'base64')),
  ]).toString('base64')
