/*
 * Signs the base64 hash of an invoice and verifies such signatures, turning base64 into the bytes
 * that the curve functions work on.
 */
import { toBase64 } from '../base64.ts'
import { publicPointOf, signMessage, verifyMessage } from '../certificates/curve.ts'
import { parsePrivateKey } from '../certificates/private-key.ts'
import { SigningError } from '../errors.ts'
import { fail, type Result, resultOf } from '../result.ts'

/** The authority's scheme: the message is the hash itself, hashed once more, and not `ds:SignedInfo`. */
export function signInvoiceHash(invoiceHash: string, privateKey: string): Result<string, SigningError> {
  const refusal = (message: string) => new SigningError(message, 'signInvoiceHash')
  const hash = Buffer.from(invoiceHash, 'base64')
  // Decoding skips characters that are not base64 instead of throwing, so the length is what
  // reveals a wrong input: a hash in 64 hex digits decodes to 48 bytes and is refused.
  if (hash.length !== 32)
    return fail(refusal(`Invoice hash must be 32 bytes (base64 of SHA-256), got ${hash.length}`))
  return resultOf(
    () => toBase64(signMessage(hash, parsePrivateKey(privateKey))),
    reason => refusal(`Failed to sign invoice hash: ${reason}`),
  )
}

export const verifyInvoiceSignature = (
  invoiceHash: string,
  signatureValue: string,
  publicPoint: Uint8Array,
): boolean =>
  verifyMessage(Buffer.from(invoiceHash, 'base64'), Buffer.from(signatureValue, 'base64'), publicPoint)

/**
 * An unreadable key throws here, whereas `signInvoiceHash` returns it as a failure.
 */
export const derivePublicPoint = (privateKey: string): Buffer => publicPointOf(parsePrivateKey(privateKey))
