/*
 * Builds X.509 certificates by hand from DER parts, for tests that need names, dates or keys of
 * their own choosing. The content is put together first, then signed, and both go into the outer
 * sequence with the algorithm between them.
 */
import { type KeyObject, randomBytes, sign } from 'node:crypto'
import {
  der,
  derBitString,
  derContextExplicit,
  derInteger,
  derIntegerFromBytes,
  derOctetString,
  derOid,
  derSequence,
  OID,
  TAG,
} from '#main/einvoice/index.ts'

/**
 * Stands both inside the signed content and beside the signature, where X.509 wants the same
 * value. It also requires the issuer's key to be an elliptic curve key.
 */
const ALGORITHM = derSequence(derOid(OID.ecdsaWithSha256))
const BASIC_CONSTRAINTS = '2.5.29.19'
const FOR_AUTHORITY = derSequence(der(0x01, Uint8Array.of(0xff)))

interface Certificate {
  readonly key: KeyObject
  /** Names are in DER. */
  readonly subject: Buffer
  readonly alternativeName: Buffer
  readonly issuer: Buffer
  readonly validFrom: Date
  readonly validTo: Date
  /** It may issue certificates itself. */
  readonly isAuthority?: boolean
}

/** An X.509 certificate in DER, signed with the issuer's private key. */
export function issueCertificate(certificate: Certificate, issuerKey: KeyObject): Buffer {
  const { key, subject, alternativeName, issuer, validFrom, validTo, isAuthority = false } = certificate
  const content = derSequence(
    derContextExplicit(0, derInteger(2)),
    derIntegerFromBytes(randomBytes(19)),
    ALGORITHM,
    issuer,
    derSequence(time(validFrom), time(validTo)),
    subject,
    key.export({ format: 'der', type: 'spki' }),
    derContextExplicit(
      3,
      derSequence(
        derSequence(derOid(OID.subjectAltName), derOctetString(alternativeName)),
        ...(isAuthority ? [derSequence(derOid(BASIC_CONSTRAINTS), derOctetString(FOR_AUTHORITY))] : []),
      ),
    ),
  )
  return derSequence(content, ALGORITHM, derBitString(sign('sha256', content, issuerKey)))
}

/**
 * X.509 writes years before 2050 with two digits and later ones with four.
 * 2027-03-01T10:00:00.000Z becomes 20270301100000Z and then 270301100000Z.
 */
function time(instant: Date): Buffer {
  const text = instant.toISOString().replace(/[-:T]|\.\d+/g, '')
  return instant.getUTCFullYear() < 2050
    ? der(TAG.UTC_TIME, Buffer.from(text.slice(2)))
    : der(TAG.GENERALIZED_TIME, Buffer.from(text))
}
