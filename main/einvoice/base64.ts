import { hash } from 'node:crypto'

export const toBase64 = (content: string | Uint8Array): string => Buffer.from(content).toString('base64')

/** The authority's form for certificates and signed properties: Base64 of the hexadecimal text, not of the digest. */
export const hexDigestInBase64 = (text: string): string => toBase64(hash('sha256', text, 'hex'))
