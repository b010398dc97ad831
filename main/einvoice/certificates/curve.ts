import { createPublicKey, verify } from 'node:crypto'
import { secp256k1 } from '@noble/curves/secp256k1.js'
import { derBitString, derOid, derSequence } from '../asn1/der-writer.ts'
import { OID } from '../asn1/oids.ts'

// Node signs only with a random nonce, so the package signs; Node verifies, four times as fast.

export const KEY_ALGORITHM = derSequence(derOid(OID.ecPublicKey), derOid(OID.secp256k1))

export const randomScalar = (): Uint8Array => secp256k1.utils.randomSecretKey()

/** Uncompressed: 0x04, X and Y. */
export const publicPointOf = (scalar: Uint8Array): Buffer =>
  Buffer.from(secp256k1.getPublicKey(scalar, false))

export const spkiFromPublicPoint = (point: Uint8Array): Buffer =>
  derSequence(KEY_ALGORITHM, derBitString(point))

/** ECDSA over the SHA-256 of the message: the nonce of RFC 6979, low S, in DER. */
export const signMessage = (message: Uint8Array, scalar: Uint8Array): Uint8Array =>
  secp256k1.sign(message, scalar, { prehash: true, lowS: true, extraEntropy: false, format: 'der' })

/** Takes S in either half and the point in either encoding; what can't be read does not verify. */
export function verifyMessage(message: Uint8Array, signature: Uint8Array, point: Uint8Array): boolean {
  // OpenSSL would also take the single octet of the point at infinity
  if (point.length !== 33 && point.length !== 65) return false
  try {
    const key = createPublicKey({ key: spkiFromPublicPoint(point), format: 'der', type: 'spki' })
    return verify('sha256', message, key, signature)
  } catch {
    return false
  }
}
