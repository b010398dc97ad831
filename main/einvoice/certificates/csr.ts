/*
 * Builds a signed certificate request as PEM text. generateCSR checks the input, derives the
 * public point from the private key and has requestInfo encode the part to be signed; the
 * signature is then added beside it. Invalid input and a failure during the building are both
 * reported as a CSRError in the result.
 */
import {
  derBitString,
  derContextExplicit,
  derInteger,
  derOctetString,
  derOid,
  derPrintableString,
  derSequence,
  derSet,
  derUtf8String,
} from '../asn1/der-writer.ts'
import { OID } from '../asn1/oids.ts'
import { pemEncode } from '../asn1/pem.ts'
import { toBase64 } from '../base64.ts'
import type { ZATCAEnvironment } from '../environment.ts'
import { CSRError } from '../errors.ts'
import { fail, type Result, resultOf } from '../result.ts'
import { type CSRInput, validateCSRInput } from './csr-input.ts'
import { publicPointOf, signMessage, spkiFromPublicPoint } from './curve.ts'
import { rdn } from './distinguished-name.ts'
import { parsePrivateKey } from './private-key.ts'

const CSR_TEMPLATE_NAMES: Readonly<Record<ZATCAEnvironment, string>> = {
  sandbox: 'TSTZATCA-Code-Signing',
  simulation: 'PREZATCA-Code-Signing',
  production: 'ZATCA-Code-Signing',
}

interface CSR {
  readonly pem: string
  /** Of the whole PEM text, markers included: the form that the gateway takes. */
  readonly base64: string
}

/** The PKCS#10 request; the same key, input and environment always give the same bytes. */
export function generateCSR(
  input: CSRInput,
  privateKey: string,
  environment: ZATCAEnvironment,
): Result<CSR, CSRError> {
  const messages = validateCSRInput(input)
  if (messages.length > 0) return fail(new CSRError(`Invalid CSR input: ${messages.join('; ')}`))
  // The key is parsed inside this callback, so an unreadable key is reported in the same way as a
  // failed encoding.
  return resultOf(
    () => {
      const scalar = parsePrivateKey(privateKey)
      const info = requestInfo(input, publicPointOf(scalar), environment)
      const algorithm = derSequence(derOid(OID.ecdsaWithSha256))
      // The signature covers the exact octets of info, so the same buffer is signed and embedded;
      // any change to it afterwards would make the request invalid.
      const request = derSequence(info, algorithm, derBitString(signMessage(info, scalar)))
      const pem = pemEncode('CERTIFICATE REQUEST', request)
      return { pem, base64: toBase64(pem) }
    },
    reason => new CSRError(`CSR generation failed: ${reason}`),
  )
}

function requestInfo(input: CSRInput, point: Uint8Array, environment: ZATCAEnvironment): Buffer {
  // An own key is required, since a name such as "constructor" would otherwise be found on the
  // prototype.
  if (!Object.hasOwn(CSR_TEMPLATE_NAMES, environment))
    throw new RangeError(`no certificate template for the environment "${environment}"`)
  // The country is checked to be two capital letters, which fits a PrintableString; the other
  // names may hold Arabic and need UTF-8.
  const subject = derSequence(
    rdn(OID.countryName, derPrintableString(input.countryCode)),
    rdn(OID.organizationalUnitName, derUtf8String(input.organizationUnit)),
    rdn(OID.organizationName, derUtf8String(input.organizationName)),
    rdn(OID.commonName, derUtf8String(input.commonName)),
  )
  // The attribute types are mere carriers here: the serial number travels as a surname, the VAT
  // number as a user ID and the four flags as a title.
  const directoryName = derSequence(
    rdn(OID.surname, derUtf8String(input.egsSerialNumber)),
    rdn(OID.userId, derUtf8String(input.vatNumber)),
    rdn(OID.title, derUtf8String(input.invoiceType)),
    rdn(OID.registeredAddress, derUtf8String(input.location)),
    rdn(OID.businessCategory, derUtf8String(input.industry)),
  )
  const extensions = derSequence(
    // if this is a UTF8String, production answers as if the one-time password were wrong
    extension(OID.certificateTemplateName, derPrintableString(CSR_TEMPLATE_NAMES[environment])),
    extension(OID.subjectAltName, derSequence(derContextExplicit(4, directoryName))),
  )
  const attribute = derSequence(derOid(OID.extensionRequest), derSet(extensions))
  // The leading 0 is the version. The attributes form a set whose own tag is replaced by context
  // tag 0, so wrapping the only attribute gives the right octets; a second one would belong in the
  // same wrapper.
  return derSequence(derInteger(0), subject, spkiFromPublicPoint(point), derContextExplicit(0, attribute))
}

/**
 * The critical flag is left out, which in DER means false.
 */
const extension = (oid: string, value: Uint8Array): Buffer => derSequence(derOid(oid), derOctetString(value))
