/*
 * Reads a certificate request as a strict receiver would: PEM text inside Base64, then DER
 * elements by their position. The key, the signature, the template and the taxpayer's attributes
 * are checked on the way, and any failure becomes one kind of refusal that carries its reason.
 */
import { createPublicKey, type KeyObject, verify } from 'node:crypto'
import { decodeOid, OID, TAG } from '#main/einvoice/index.ts'
import { Refusal } from './answers.ts'
import { at, childrenOf, contentOf, signatureOf } from './der-paths.ts'

/** What a device asks to have certified. */
export interface CertificateRequest {
  readonly key: KeyObject
  /** These two in DER, as they go into the certificate. */
  readonly subject: Buffer
  readonly alternativeName: Buffer
  readonly template: { readonly name: string; readonly printable: boolean }
  readonly vatNumber: string
  readonly invoiceTypes: string
}

/**
 * The text must end with the last dash: a line break after it, or Windows line ends, are refused.
 */
const PEM = /^-----BEGIN CERTIFICATE REQUEST-----\n([A-Za-z0-9+/=\n]+)\n-----END CERTIFICATE REQUEST-----$/

export function readCertificateRequest(csr: unknown): CertificateRequest {
  try {
    const body = PEM.exec(Buffer.from(String(csr), 'base64').toString())?.[1]
    if (!body) throw new Error('not the Base64 of a PEM text')
    return read(Buffer.from(body, 'base64'))
  } catch (failure) {
    throw new Refusal(400, 'Invalid-CSR', `The certificate request is not valid (${failure})`)
  }
}

function read(request: Buffer): CertificateRequest {
  // The signed part holds, in this order, a version, the subject, the public key and the
  // attributes.
  const info = at(request, 0)
  const key = createPublicKey({ key: at(info, 2), format: 'der', type: 'spki' })
  if (key.asymmetricKeyDetails?.namedCurve !== 'secp256k1') throw new Error('the key is not on secp256k1')
  // The request is signed with the key it asks to have certified, which proves that the sender
  // holds the private half.
  if (!verify('sha256', info, key, signatureOf(request))) throw new Error('the signature does not verify')

  // Goes through the attributes, the first of them, its set of values and the first value. The
  // extensions must therefore be the first attribute.
  const extensions = childrenOf(at(info, 3, 0, 1, 0))
  const template = contentOf(valueFor(extensions, OID.certificateTemplateName))
  const alternativeName = contentOf(valueFor(extensions, OID.subjectAltName))
  const attributes = childrenOf(at(alternativeName, 0, 0)).map(name => at(name, 0))
  const attribute = (oid: string, form: RegExp) => {
    const text = contentOf(valueFor(attributes, oid)).toString()
    if (!form.test(text)) throw new Error(`${oid} is "${text}"`)
    return text
  }
  // These three are called for their check alone; their texts are not kept.
  attribute(OID.surname, /^1-.+\|2-.+\|3-.+$/)
  attribute(OID.registeredAddress, /\S/)
  attribute(OID.businessCategory, /\S/)
  return {
    key,
    subject: at(info, 1),
    alternativeName,
    template: { name: contentOf(template).toString(), printable: template[0] === TAG.PRINTABLE_STRING },
    vatNumber: attribute(OID.userId, /^3\d{13}3$/),
    invoiceTypes: attribute(OID.title, /^[01]{4}$/),
  }
}

/** Among pairs of an identifier and a value. */
function valueFor(pairs: readonly Buffer[], oid: string): Buffer {
  const pair = pairs.find(candidate => decodeOid(contentOf(at(candidate, 0))) === oid)
  if (!pair) throw new Error(`${oid} is missing`)
  // An extension must come without a critical flag, which would stand at this position before the
  // value.
  return at(pair, 1)
}
