import {
  derBitString,
  derContextExplicit,
  derInteger,
  derOctetString,
  derSequence,
} from '../asn1/der-writer.ts'
import { pemEncode } from '../asn1/pem.ts'
import { CSRError } from '../errors.ts'
import { type Result, resultOf } from '../result.ts'
import { KEY_ALGORITHM, publicPointOf, randomScalar, spkiFromPublicPoint } from './curve.ts'

/** Both as PEM: PKCS#8 and SubjectPublicKeyInfo. */
export interface KeyPair {
  readonly privateKey: string
  readonly publicKey: string
}

export const generateKeyPair = (): Result<KeyPair, CSRError> =>
  resultOf(
    () => keyPairOf(randomScalar()),
    reason => new CSRError(`Key generation failed: ${reason}`),
  )

export function keyPairOf(scalar: Uint8Array): KeyPair {
  const point = publicPointOf(scalar)
  return {
    privateKey: pemEncode('PRIVATE KEY', pkcs8FromScalar(scalar, point)),
    publicKey: pemEncode('PUBLIC KEY', spkiFromPublicPoint(point)),
  }
}

function pkcs8FromScalar(scalar: Uint8Array, point: Uint8Array): Buffer {
  const sec1 = derSequence(derInteger(1), derOctetString(scalar), derContextExplicit(1, derBitString(point)))
  return derSequence(derInteger(0), KEY_ALGORITHM, derOctetString(sec1))
}
