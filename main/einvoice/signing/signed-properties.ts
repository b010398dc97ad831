/*
 * Builds the signed properties as one markup tree and writes it in two forms, one as it stands in
 * the signature block and one for its digest. Both use the same depth and indentation, because the
 * digest depends on every blank.
 */
import { hexDigestInBase64 } from '../base64.ts'
import type { ParsedCertificate } from '../certificates/parse-certificate.ts'
import { element, leaf, type Markup, writeXml } from '../xml/write-xml.ts'
import {
  ALGORITHM,
  BLOCK_INDENT,
  DSIG_NAMESPACE,
  SIGNED_PROPERTIES_ID,
  XADES_NAMESPACE,
} from './identifiers.ts'

/**
 * 32 blanks, as the element sits eight levels below `ext:UBLExtensions`. If the nesting of the
 * block changes, this has to change with it.
 */
const DEPTH_IN_BLOCK = BLOCK_INDENT.repeat(8)

/** UTC, without fraction or zone. */
export const defaultSigningTime = (instant = new Date()): string =>
  instant.toISOString().replace(/\.\d+Z$/, '')

export const signedPropertiesForXml = (signingTime: string, certificate: ParsedCertificate): string =>
  writeXml(signedProperties(signingTime, certificate), DEPTH_IN_BLOCK, BLOCK_INDENT)

/** As if cut out of the block: the same blanks inside, and each namespace declared where it is used. */
export function signedPropertiesForHashing(signingTime: string, certificate: ParsedCertificate): string {
  const declared = { xades: { 'xmlns:xades': XADES_NAMESPACE }, ds: { 'xmlns:ds': DSIG_NAMESPACE } }
  // Only the blanks before the first tag are removed; the inner lines keep their full indentation.
  return writeXml(
    signedProperties(signingTime, certificate, declared),
    DEPTH_IN_BLOCK,
    BLOCK_INDENT,
  ).trimStart()
}

export const computeSignedPropertiesHash = hexDigestInBase64

/**
 * By default no namespaces are declared, since inside the block the enclosing `ds:Signature` and
 * `xades:QualifyingProperties` declare them.
 */
export function signedProperties(
  signingTime: string,
  certificate: ParsedCertificate,
  { xades, ds } = { xades: {}, ds: {} },
): Markup {
  const cert = element('xades:Cert', [
    element('xades:CertDigest', [
      element('ds:DigestMethod', [], { ...ds, Algorithm: ALGORITHM.sha256 }),
      leaf('ds:DigestValue', certificate.hash, ds),
    ]),
    element('xades:IssuerSerial', [
      leaf('ds:X509IssuerName', certificate.issuer, ds),
      leaf('ds:X509SerialNumber', certificate.serialNumber, ds),
    ]),
  ])
  const properties = element('xades:SignedSignatureProperties', [
    leaf('xades:SigningTime', signingTime),
    element('xades:SigningCertificate', [cert]),
  ])
  return element('xades:SignedProperties', [properties], { ...xades, Id: SIGNED_PROPERTIES_ID })
}
