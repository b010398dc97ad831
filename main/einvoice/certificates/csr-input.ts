/*
 * Describes the details that go into a certificate request and checks them before anything is
 * encoded. All checks run, so the caller gets every message at once, and an empty list means that
 * the input can be used.
 */
import { SAUDI_VAT_REGEX } from '#common/buyer-vat.ts'

export interface CSRInput {
  readonly commonName: string
  readonly organizationName: string
  readonly organizationUnit: string
  readonly countryCode: string
  /** "1-<solution>|2-<model>|3-<unit>" */
  readonly egsSerialNumber: string
  readonly vatNumber: string
  /** Four flags: standard invoices, simplified invoices, and two without a use. */
  readonly invoiceType: string
  readonly location: string
  readonly industry: string
}

// the lookaheads keep a long text from being tried at every "|2-" in it
const SERIAL_NUMBER = /^(?=.*$)(?=(1-.+?\|2-))\1.+\|3-.+$/
/**
 * The other four fields are held to a pattern instead.
 */
const REQUIRED = ['commonName', 'organizationName', 'organizationUnit', 'location', 'industry'] as const

export function validateCSRInput(input: CSRInput): string[] {
  const { vatNumber, invoiceType, countryCode, egsSerialNumber } = input
  // Each check yields false or its message, and the filter keeps the messages. A required field of
  // spaces alone counts as missing.
  return [
    !SAUDI_VAT_REGEX.test(vatNumber) &&
      `vatNumber must be 15 digits starting and ending with 3, got "${vatNumber}"`,
    !/^[01]{4}$/.test(invoiceType) &&
      `invoiceType must be 4 binary flags (e.g. "1100"), got "${invoiceType}"`,
    !/^[A-Z]{2}$/.test(countryCode) && `countryCode must be 2 uppercase letters, got "${countryCode}"`,
    !SERIAL_NUMBER.test(egsSerialNumber) &&
      `egsSerialNumber must match "1-...|2-...|3-...", got "${egsSerialNumber}"`,
    ...REQUIRED.map(field => !input[field]?.trim() && `${field} is required`),
  ].filter(message => message !== false)
}
