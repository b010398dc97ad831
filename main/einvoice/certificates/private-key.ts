import { type DerElement, derChildren, derContent, readDer } from '../asn1/der-reader.ts'
import { pemDecode } from '../asn1/pem.ts'
import { TAG } from '../asn1/tags.ts'
import { CSRError } from '../errors.ts'

const SCALAR_LENGTH = 32
const VERSION = { sec1: '01', pkcs8: '00' }

/** The scalar of a PKCS#8 or SEC 1 key, as PEM or as its bare Base64. Throws on anything else. */
export function parsePrivateKey(text: string): Buffer {
  const key = pemDecode(text)
  const outer = readDer(key)
  if (outer.tag !== TAG.SEQUENCE) throw new CSRError('Invalid private key: not a DER SEQUENCE')
  const [version, second, third] = derChildren(key, outer)
  if (version?.tag !== TAG.INTEGER) throw new CSRError('Invalid private key structure')
  switch (derContent(key, version).toString('hex')) {
    case VERSION.sec1:
      return normalizeScalar(octetsOf(key, second, 'Invalid SEC1 key'))
    case VERSION.pkcs8: {
      const inner = octetsOf(key, third, 'Invalid PKCS#8 key')
      const [, scalar] = derChildren(inner, readDer(inner))
      return normalizeScalar(octetsOf(inner, scalar, 'Invalid PKCS#8 inner key'))
    }
    default:
      throw new CSRError('Unsupported private key format')
  }
}

function normalizeScalar(octets: Uint8Array): Buffer {
  const last = octets.subarray(-SCALAR_LENGTH)
  return Buffer.concat([Buffer.alloc(SCALAR_LENGTH - last.length), last])
}

function octetsOf(bytes: Uint8Array, element: DerElement | undefined, otherwise: string): Buffer {
  if (element?.tag !== TAG.OCTET_STRING) throw new CSRError(otherwise)
  return derContent(bytes, element)
}
