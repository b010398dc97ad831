import { hash, X509Certificate } from 'node:crypto'
import type { ZatcaCertificateDescription } from '#contract/zatca-onboarding.ts'

type Token = string | null | undefined

export const sha256 = (data: string | Uint8Array): string => hash('sha256', data, 'hex')

/** What may be the certificate's DER: a token is Base64 of its PEM text or body, or of the DER itself. */
export function derCandidates(token: string): Buffer[] {
  const decoded = Buffer.from(token, 'base64')
  const inner = decoded.toString('latin1').replace(/-----[^-]*-----|\s/g, '')
  return /^[A-Za-z\d+/]+={0,2}$/.test(inner) ? [Buffer.from(inner, 'base64'), decoded] : [decoded]
}

export function certificateFromToken(token: Token): X509Certificate | undefined {
  for (const der of token ? derCandidates(token) : []) {
    try {
      const certificate = new X509Certificate(der)
      // the parser lets nonsense in the dates pass
      if (!Number.isNaN(Date.parse(certificate.validFrom) + Date.parse(certificate.validTo)))
        return certificate
    } catch {
      // not this form
    }
  }
  return undefined
}

/** The end of its validity as ISO text; null for a token that can't be read. */
export const certificateExpiryFromToken = (token: Token): string | null =>
  certificateFromToken(token)?.validToDate.toISOString() ?? null

/** What the journal shows of a certificate. */
export function describeCertificate(token: Token): ZatcaCertificateDescription | null {
  if (!token) return null
  const certificate = certificateFromToken(token)
  if (!certificate) return { parsed: false, tokenSha256: sha256(token) }
  return {
    parsed: true,
    fingerprintSha256: certificate.fingerprint256,
    serialNumber: certificate.serialNumber,
    subject: inOneLine(certificate.subject),
    issuer: inOneLine(certificate.issuer),
    validFrom: certificate.validFromDate.toISOString(),
    validTo: certificate.validToDate.toISOString(),
  }
}

// the parser gives undefined for an empty name, whatever its type says
const inOneLine = (name: string | undefined): string => name?.replaceAll('\n', ', ') ?? ''
