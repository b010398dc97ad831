/*
 * Converts between bytes and PEM text by way of Base64.
 */
import { toBase64 } from '../base64.ts'

export function pemEncode(label: string, bytes: Uint8Array): string {
  // Empty content matches nothing and gives null, hence the fallback to no lines.
  const lines = toBase64(bytes).match(/.{1,64}/g) ?? []
  return `-----BEGIN ${label}-----\n${lines.join('\n')}\n-----END ${label}-----`
}

/** Takes any label, and Base64 without markers too. */
export function pemDecode(text: string): Buffer {
  const body = text.replace(/-----(?:BEGIN|END)[^-]*-----/g, '').replace(/\s+/g, '')
  if (!body) throw new RangeError('PEM: no content found')
  return Buffer.from(body, 'base64')
}
