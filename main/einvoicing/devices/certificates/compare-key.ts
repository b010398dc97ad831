/*
 * Finds out whether a certificate holds the device's own public key. Each side is reduced to its
 * SubjectPublicKeyInfo in DER, one from the stored PEM and one by walking the certificate's
 * fields, and the two are then compared and hashed. A side that can't be read becomes text in the
 * result and is not thrown to the caller.
 */
import { type DerElement, reasonOf, TAG } from '#main/einvoice/index.ts'
import { derCandidates, sha256 } from './certificate-token.ts'
import { expectTag, readTlv } from './read-tlv.ts'

/**
 * The context tag [0] around the version, which X.509 lets a version 1 certificate leave out.
 */
const EXPLICIT_VERSION = 0xa0

export interface KeyCheck {
  /** Null when either key could not be read. */
  readonly match: boolean | null
  readonly error: string | null
  readonly deviceKeySha256: string | null
  readonly certificateKeySha256: string | null
}

/** Compares the two SubjectPublicKeyInfo encodings byte for byte. */
export function compareCertificateKey(token: string, devicePublicKeyPem: string | undefined): KeyCheck {
  const failures: string[] = []
  // Catches each side separately, so that one unreadable key still leaves the other's hash and
  // both failures can be reported.
  function keyOf(side: string, read: () => Buffer): Buffer | null {
    try {
      return read()
    } catch (failure) {
      failures.push(`${side} key — ${reasonOf(failure)}`)
      return null
    }
  }
  const device = keyOf('device', () => spkiFromPublicKeyPem(devicePublicKeyPem))
  const certificate = keyOf('certificate', () => spkiFromCertificateDer(certificateDerFromToken(token)))
  // A null on either side passes through the && chain, which keeps "not comparable" apart from
  // "different".
  return {
    match: device && certificate && device.equals(certificate),
    error: failures.join('; ') || null,
    deviceKeySha256: device && sha256(device),
    certificateKeySha256: certificate && sha256(certificate),
  }
}

function spkiFromPublicKeyPem(pem: string | undefined): Buffer {
  if (!pem) throw new Error('the device has no stored public key')
  const body = /-----BEGIN PUBLIC KEY-----(.*?)-----END PUBLIC KEY-----/s.exec(pem)?.[1]
  if (body === undefined) throw new Error('PUBLIC KEY: PEM block not found')
  const der = Buffer.from(body, 'base64')
  // The sequence must fill the data exactly, as an extra byte would otherwise make equal keys
  // differ.
  if (readSequence(der, 0, 'public key').end !== der.length) throw new Error('public key: trailing bytes')
  return der
}

function certificateDerFromToken(token: string): Buffer {
  const der = derCandidates(token).find(bytes => bytes.length > 2 && bytes[0] === TAG.SEQUENCE)
  if (!der) throw new Error('certificate: not a DER SEQUENCE')
  return der
}

function spkiFromCertificateDer(der: Buffer): Buffer {
  const tbs = readSequence(der, readSequence(der, 0, 'certificate').contentStart, 'tbsCertificate')
  const first = readTlv(der, tbs.contentStart, 'version/serial')
  // Without a version, the first element already is the serial number.
  const serial = first.tag === EXPLICIT_VERSION ? readTlv(der, first.end, 'serial') : first
  // Each field begins where the one before it ends, so the loop steps over four fields and stops
  // at the key.
  let field = expectTag(serial, TAG.INTEGER, 'serialNumber')
  for (const name of ['signature', 'issuer', 'validity', 'subject', 'subjectPublicKeyInfo'])
    field = readSequence(der, field.end, name)
  // The reader checks lengths against the whole buffer and not against the enclosing sequence.
  if (field.end > tbs.end) throw new Error('subjectPublicKeyInfo: outside tbsCertificate')
  // From the tag onwards, header included, because the PEM side has its header too.
  return der.subarray(field.start, field.end)
}

const readSequence = (der: Buffer, start: number, what: string): DerElement =>
  expectTag(readTlv(der, start, what), TAG.SEQUENCE, what)
