import { readDer } from '../asn1/der-reader.ts'
import { pemDecode, pemEncode } from '../asn1/pem.ts'
import { TAG } from '../asn1/tags.ts'
import { toBase64 } from '../base64.ts'
import { CertificateError } from '../errors.ts'
import { fail, type Result, reasonOf, succeed } from '../result.ts'

export interface NormalizedCertificate {
  readonly der: Uint8Array
  /** The DER as one line of Base64. */
  readonly base64Body: string
  readonly pem: string
}

/** Takes PEM, Base64 of the DER, and Base64 of either: the gateway's token is Base64 of Base64. */
export function normalizeCertificate(text: string): Result<NormalizedCertificate, CertificateError> {
  try {
    const der = derIn(text) ?? derIn(Buffer.from(text, 'base64').toString())
    return der ? succeed(fromDer(der)) : fail(new CertificateError('Unrecognized certificate format'))
  } catch (thrown) {
    return fail(new CertificateError(`Failed to normalize certificate: ${reasonOf(thrown, 'Unknown')}`))
  }
}

function fromDer(der: Uint8Array): NormalizedCertificate {
  const { tag, end } = readDer(der)
  if (tag !== TAG.SEQUENCE || end !== der.length) throw new CertificateError('Certificate DER is malformed')
  return { der, base64Body: toBase64(der), pem: pemEncode('CERTIFICATE', der) }
}

function derIn(text: string): Buffer | undefined {
  if (text.includes('-----BEGIN CERTIFICATE-----')) return pemDecode(text)
  const bytes = Buffer.from(text.trim(), 'base64')
  return bytes[0] === TAG.SEQUENCE ? bytes : undefined
}
