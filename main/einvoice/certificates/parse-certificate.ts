import { type DerElement, decodeTime, derChildren, derContent, readDer } from '../asn1/der-reader.ts'
import { contextTag, TAG } from '../asn1/tags.ts'
import { hexDigestInBase64, toBase64 } from '../base64.ts'
import { CertificateError } from '../errors.ts'
import { type Result, resultOf } from '../result.ts'
import { formatName } from './distinguished-name.ts'
import { type NormalizedCertificate, normalizeCertificate } from './normalize-certificate.ts'

export interface ParsedCertificate {
  readonly issuer: string
  readonly subject: string
  /** In decimal. */
  readonly serialNumber: string
  readonly validFrom: Date
  readonly validTo: Date
  /** The whole SubjectPublicKeyInfo. */
  readonly publicKeyDer: Uint8Array
  readonly publicKeyBase64: string
  readonly publicPoint: Uint8Array
  /** The issuer's signature, in DER. */
  readonly signature: Uint8Array
  readonly hash: string
  readonly cert: NormalizedCertificate
}

/** Reads what signing needs. Neither the dates nor the issuer's signature are checked. */
export function parseCertificate(text: string): Result<ParsedCertificate, CertificateError> {
  const normalized = normalizeCertificate(text)
  if (!normalized.success) return normalized
  return resultOf(
    () => readFields(normalized.data),
    reason => new CertificateError(`Certificate parsing failed: ${reason}`),
    'Unknown',
  )
}

function readFields(cert: NormalizedCertificate): ParsedCertificate {
  const { der } = cert
  const [tbs, , signature] = derChildren(der, readDer(der))
  if (!tbs || signature?.tag !== TAG.BIT_STRING) throw new Error('Unexpected certificate structure')
  const fields = derChildren(der, tbs)
  const hasVersion = fields[0]?.tag === contextTag(0)
  const [serial, , issuer, validity, subject, keyInfo] = hasVersion ? fields.slice(1) : fields
  if (!serial || !issuer || !validity || !subject || !keyInfo)
    throw new Error('Certificate is missing required TBS fields')
  if (serial.length === 0) throw new Error('Empty serial number')
  const [notBefore, notAfter] = derChildren(der, validity)
  if (!notBefore || !notAfter) throw new Error('Invalid validity field')
  const [, point] = derChildren(der, keyInfo)
  if (point?.tag !== TAG.BIT_STRING) throw new Error('Invalid SubjectPublicKeyInfo')
  const publicKeyDer = der.subarray(keyInfo.start, keyInfo.end)
  return {
    issuer: formatName(der, issuer),
    subject: formatName(der, subject),
    serialNumber: BigInt(`0x${derContent(der, serial).toString('hex')}`).toString(),
    validFrom: decodeTime(notBefore, der),
    validTo: decodeTime(notAfter, der),
    publicKeyDer,
    publicKeyBase64: toBase64(publicKeyDer),
    publicPoint: bitsOf(der, point),
    signature: bitsOf(der, signature),
    hash: hexDigestInBase64(cert.base64Body),
    cert,
  }
}

/** The first octet of a bit string only counts the unused bits. */
const bitsOf = (der: Uint8Array, bitString: DerElement): Uint8Array => derContent(der, bitString).subarray(1)
