/*
 * Signs an invoice hash and writes the block that carries the signature, the certificate and the
 * signed properties. The values are first gathered in one `Signature` object, from which the
 * markup is built from the outside in. They are returned along with the text, so the caller can
 * make the QR payload and verify the signature from the very same values.
 */
import { type ParsedCertificate, parseCertificate } from '../certificates/parse-certificate.ts'
import { type Result, succeed } from '../result.ts'
import { SIGNATURE_ID, SIGNATURE_METHOD } from '../ubl/names.ts'
import { element, leaf, type Markup, writeXml } from '../xml/write-xml.ts'
import {
  ALGORITHM,
  BLOCK_INDENT,
  DSIG_NAMESPACE,
  SIGNED_PROPERTIES_ID,
  XADES_NAMESPACE,
} from './identifiers.ts'
import { signInvoiceHash } from './invoice-signature.ts'
import {
  computeSignedPropertiesHash,
  defaultSigningTime,
  signedProperties,
  signedPropertiesForHashing,
} from './signed-properties.ts'

interface Signer {
  readonly privateKey: string
  readonly certificate: string
  readonly signingTime?: string
}

/**
 * Everything the block is built from, settled before any markup is made.
 */
interface Signature {
  readonly invoiceHash: string
  readonly signatureValue: string
  readonly certificate: ParsedCertificate
  readonly signingTime: string
}

export interface UBLExtensions extends Signature {
  /** The text of the block. */
  readonly ublExtensions: string
}

/**
 * The prefixes `ext` and `cbc` are used in the block but not declared in it, so the invoice around
 * it has to declare them.
 */
const SIGNATURE_NAMESPACES = {
  'xmlns:sig': 'urn:oasis:names:specification:ubl:schema:xsd:CommonSignatureComponents-2',
  'xmlns:sac': 'urn:oasis:names:specification:ubl:schema:xsd:SignatureAggregateComponents-2',
  'xmlns:sbc': 'urn:oasis:names:specification:ubl:schema:xsd:SignatureBasicComponents-2',
}
/**
 * These paths tell a verifier what to leave out before hashing. They must name the same parts as
 * `isExcluded` in invoice-hash.ts, or the verifier arrives at another hash.
 */
const EXCLUDED = ['ext:UBLExtensions', 'cac:Signature', "cac:AdditionalDocumentReference[cbc:ID='QR']"]

/**
 * The parameter has a capital letter because its name becomes the name of the attribute.
 */
const method = (name: string, Algorithm: string, children: Markup[] = []): Markup =>
  element(name, children, { Algorithm })

/**
 * The same for every invoice, so it is built once. The filters come before the canonical form, in
 * the order in which the hash is computed; the second one reads
 * `not(//ancestor-or-self::cac:Signature)`.
 */
const TRANSFORMS = element('ds:Transforms', [
  ...EXCLUDED.map(path =>
    // not a leaf(): these apostrophes stand unescaped
    method('ds:Transform', ALGORITHM.xpath, [
      { name: 'ds:XPath', attributes: '', content: `not(//ancestor-or-self::${path})` },
    ]),
  ),
  method('ds:Transform', ALGORITHM.canonicalXml),
])

/** Signs the hash and writes the XAdES block that carries the signature. */
export function createUBLExtensions(invoiceHash: string, signer: Signer): Result<UBLExtensions> {
  const certificate = parseCertificate(signer.certificate)
  if (!certificate.success) return certificate
  // The clock is read once, because the time is both written and covered by a digest, and two
  // readings could fall into different seconds.
  const signingTime = signer.signingTime ?? defaultSigningTime()
  const signed = signInvoiceHash(invoiceHash, signer.privateKey)
  if (!signed.success) return signed
  const signature = { invoiceHash, signatureValue: signed.data, certificate: certificate.data, signingTime }
  return succeed({ ...signature, ublExtensions: writeXml(extensions(signature), '', BLOCK_INDENT) })
}

/**
 * The nesting here and in `signatureParts` puts the signed properties at level eight, which
 * `DEPTH_IN_BLOCK` in signed-properties.ts relies on for the digest.
 */
function extensions(signature: Signature): Markup {
  const information = element('sac:SignatureInformation', [
    leaf('cbc:ID', 'urn:oasis:names:specification:ubl:signature:1'),
    leaf('sbc:ReferencedSignatureID', SIGNATURE_ID),
    element('ds:Signature', signatureParts(signature), { 'xmlns:ds': DSIG_NAMESPACE, Id: 'signature' }),
  ])
  return element('ext:UBLExtensions', [
    element('ext:UBLExtension', [
      leaf('ext:ExtensionURI', SIGNATURE_METHOD),
      element('ext:ExtensionContent', [
        element('sig:UBLDocumentSignatures', [information], SIGNATURE_NAMESPACES),
      ]),
    ]),
  ])
}

function signatureParts({ invoiceHash, signatureValue, certificate, signingTime }: Signature): Markup[] {
  // The digest is made from the same time and certificate as the properties written further down,
  // or it would not match them.
  const propertiesHash = computeSignedPropertiesHash(signedPropertiesForHashing(signingTime, certificate))
  // The first reference has an empty URI, which means the whole document, and carries the invoice
  // hash. The second points to the signed properties by their Id and carries their digest.
  // `Target` below names the Id given to `ds:Signature`, so these two have to change together.
  return [
    element('ds:SignedInfo', [
      method('ds:CanonicalizationMethod', ALGORITHM.canonicalXml),
      method('ds:SignatureMethod', ALGORITHM.ecdsa),
      element('ds:Reference', [TRANSFORMS, ...digest(invoiceHash)], { Id: 'invoiceSignedData', URI: '' }),
      element('ds:Reference', digest(propertiesHash), {
        Type: `${DSIG_NAMESPACE}SignatureProperties`,
        URI: `#${SIGNED_PROPERTIES_ID}`,
      }),
    ]),
    leaf('ds:SignatureValue', signatureValue),
    element('ds:KeyInfo', [
      element('ds:X509Data', [leaf('ds:X509Certificate', certificate.cert.base64Body)]),
    ]),
    element('ds:Object', [
      element('xades:QualifyingProperties', [signedProperties(signingTime, certificate)], {
        'xmlns:xades': XADES_NAMESPACE,
        Target: 'signature',
      }),
    ]),
  ]
}

const digest = (value: string): Markup[] => [
  method('ds:DigestMethod', ALGORITHM.sha256),
  leaf('ds:DigestValue', value),
]
