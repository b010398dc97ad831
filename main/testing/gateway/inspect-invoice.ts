/*
 * Judges a submitted invoice from its XML alone, together with what is known of its sender.
 * `inspectInvoice` reads the fields, then `checkContent` looks at the totals and the required
 * parts, and `checkSignature` at the certificate, the signature and the QR code. They all report
 * through one `check` callback that collects findings, so a single invoice can show several
 * faults. Only a document that can't be read ends the inspection early.
 */
import { hash, type KeyObject, verify, X509Certificate } from 'node:crypto'
import type { InvoiceRequest } from '#main/einvoice/index.ts'
import type { Finding } from './answers.ts'
import { signatureOf } from './der-paths.ts'
import { readQrFields } from './qr-fields.ts'
import { ReferenceXml } from './reference-xml.ts'

export interface InspectedInvoice {
  readonly id: string
  readonly uuid: string
  readonly invoiceHash: string
  readonly typeCode: string
  readonly standard: boolean
  readonly counter: number
  readonly previousHash: string
  readonly qr: string
  readonly xml: string
}

/** Who sent an invoice. */
interface Sender {
  readonly vatNumber: string
  /** The device's key by each certificate that it may sign with, in Base64. */
  readonly keys: ReadonlyMap<string, KeyObject>
}

/**
 * `holds` is the good case; a finding is added when it is false, and the inspection goes on either
 * way.
 */
type Check = (code: string, holds: boolean, otherwise: string) => void

const reference = (id: string) => `/*/cac:AdditionalDocumentReference[cbc:ID='${id}']`
const SELLER = '/*/cac:AccountingSupplierParty/cac:Party'
const TOTAL = '/*/cac:LegalMonetaryTotal'
/**
 * Base64 of the digest's hex text, not of its bytes: 64 characters become 88, where the 32 raw
 * bytes would give 44.
 */
const hexDigest = (text: string) => Buffer.from(hash('sha256', text, 'hex')).toString('base64')

/** Checks an invoice as its receiver can; there is no invoice when it can't be read at all. */
export function inspectInvoice(
  request: InvoiceRequest,
  sender: Sender,
): { invoice?: InspectedInvoice; errors: Finding[] } {
  // Declared outside the `try`, so findings made before a failure are still returned with it.
  const errors: Finding[] = []
  const check: Check = (code, holds, message) => {
    if (!holds) errors.push({ code, message })
  }
  try {
    const bytes = Buffer.from(request.invoice, 'base64')
    // `using` releases the document when the block is left, also by an exception.
    using document = new ReferenceXml(bytes)
    // The hash here is what the document claims; it is compared with a computed one below. A type
    // name such as `0100000` makes the invoice standard, `0200000` does not.
    const invoice = {
      id: document.text('/*/cbc:ID'),
      uuid: document.text('/*/cbc:UUID'),
      invoiceHash: document.text("//ds:Reference[@Id='invoiceSignedData']/ds:DigestValue"),
      typeCode: document.text('/*/cbc:InvoiceTypeCode'),
      standard: document.text('/*/cbc:InvoiceTypeCode/@name').startsWith('01'),
      counter: Number(document.text(`${reference('ICV')}/cbc:UUID`)),
      previousHash: document.text(`${reference('PIH')}//cbc:EmbeddedDocumentBinaryObject`),
      qr: document.text(`${reference('QR')}//cbc:EmbeddedDocumentBinaryObject`),
      xml: bytes.toString(),
    }
    check('invalid-uuid', invoice.uuid === request.uuid, 'The UUID is not that of the document')
    check(
      'invalid-seller',
      document.text(`${SELLER}//cbc:CompanyID`) === sender.vatNumber,
      'The seller is not the holder of the certificate',
    )
    checkContent(document, invoice, check)
    checkSignature(document, invoice, sender, check)
    // The computed hash must match both the request and the document, since either could be wrong
    // alone.
    const computed = hash('sha256', document.canonicalizeSignedParts(), 'base64')
    check(
      'invalid-invoice-hash',
      computed === request.invoiceHash && computed === invoice.invoiceHash,
      'The hash is not that of the document',
    )
    // The invoice is returned even with errors, so a caller has to look at the list before
    // accepting it.
    return { invoice, errors }
  } catch (failure) {
    return {
      errors: [...errors, { code: 'invalid-invoice', message: `The invoice cannot be read (${failure})` }],
    }
  }
}

function checkContent(document: ReferenceXml, invoice: InspectedInvoice, check: Check): void {
  const has = (path: string) => document.text(path).trim() !== ''
  // Sums in whole hundredths, so that fractions can't drift: 10.10 and 20.20 become 1010 and 2020,
  // together 3030. A path that finds nothing adds up to 0.
  const halalas = (path: string) =>
    document.texts(path).reduce((sum, text) => sum + Math.round(Number(text) * 100), 0)
  // One hundredth of difference is allowed for rounding. An amount that isn't a number turns the
  // difference into NaN, which fails too.
  const addsUp = (difference: number, total: string) =>
    check('invalid-totals', Math.abs(difference) <= 1, `${total} does not add up`)
  const total = (name: string) => halalas(`${TOTAL}/cbc:${name}Amount`)
  const tax = halalas('/*/cac:TaxTotal[2]/cbc:TaxAmount')
  addsUp(
    halalas('/*/cac:InvoiceLine/cbc:LineExtensionAmount') - total('LineExtension'),
    'The sum of the lines',
  )
  // Lines of 100.00 less an allowance of 5.00 must give 95.00: 10000 - 500 - 9500 is 0.
  addsUp(total('LineExtension') - total('AllowanceTotal') - total('TaxExclusive'), 'The total without VAT')
  addsUp(halalas('//cac:TaxSubtotal/cbc:TaxAmount') - tax, 'The VAT')
  addsUp(total('TaxExclusive') + tax - total('TaxInclusive'), 'The total with VAT')
  // The rounding has a sign: 109.25 with nothing prepaid and a rounding of -0.25 leaves 109.00 to
  // pay.
  addsUp(
    total('TaxInclusive') - total('Prepaid') + total('PayableRounding') - total('Payable'),
    'The amount to pay',
  )
  // A counter that can't be read as a number is NaN, and so fails the comparison as well.
  check(
    'invalid-chain',
    invoice.counter >= 1 && invoice.previousHash !== '',
    'The counter or the previous hash is missing',
  )
  if (invoice.standard)
    check(
      'missing-buyer',
      has('/*/cac:AccountingCustomerParty') && has('/*/cac:Delivery'),
      'A standard invoice names its buyer and its supply date',
    )
  // Every type other than 388 counts as a note that corrects an earlier invoice.
  if (invoice.typeCode !== '388')
    check(
      'missing-reference',
      has('/*/cac:BillingReference') && has('//cbc:InstructionNote'),
      'A note names its invoice and its reason',
    )
}

function checkSignature(
  document: ReferenceXml,
  invoice: InspectedInvoice,
  sender: Sender,
  check: Check,
): void {
  const body = document.text('//ds:X509Certificate')
  const certificate = new X509Certificate(Buffer.from(body, 'base64'))
  const signature = document.text('//ds:SignatureValue')
  // Found by the exact Base64 text, so a line break inside the certificate element would make it
  // unknown.
  const key = sender.keys.get(body)
  check(
    'invalid-certificate',
    key !== undefined,
    'The certificate was not issued to this device for this use',
  )
  // The device's registered key is used, not the certificate's, because the shared sandbox
  // certificate holds another key. `verify` hashes its input, so what was signed is the SHA-256 of
  // the 32 hash bytes. An unknown certificate has no key to try and is reported just above.
  if (key)
    check(
      'invalid-signature',
      verify('sha256', Buffer.from(invoice.invoiceHash, 'base64'), key, Buffer.from(signature, 'base64')),
      'The signature does not verify',
    )
  // Node gives the serial number in hex and the XML has it in decimal: `FF` is 255. Node also
  // lists the issuer one part per line, so `C=SA` and then the name become `CN=Test Gateway CA,
  // C=SA`.
  check(
    'invalid-signing-certificate',
    document.text('//xades:CertDigest/ds:DigestValue') === hexDigest(body) &&
      document.text('//ds:X509SerialNumber') === BigInt(`0x${certificate.serialNumber}`).toString() &&
      document.text('//ds:X509IssuerName') === certificate.issuer.split('\n').reverse().join(', '),
    'The signed properties name another certificate',
  )
  check(
    'invalid-signed-properties',
    document.text("//ds:Reference[@URI='#xadesSignedProperties']/ds:DigestValue") ===
      hexDigest(signedPropertiesIn(invoice.xml)),
    'The digest is not that of the signed properties',
  )

  const fields = readQrFields(invoice.qr)
  // The order is the numbering: the first entry is field 1, the last field 9. The hash and the
  // signature are compared as Base64 text, the key and the certificate's signature as raw bytes.
  const expected = [
    document.text(`${SELLER}//cbc:RegistrationName`),
    sender.vatNumber,
    `${document.text('/*/cbc:IssueDate')}T${document.text('/*/cbc:IssueTime')}`,
    document.text(`${TOTAL}/cbc:TaxInclusiveAmount`),
    document.text('/*/cac:TaxTotal[2]/cbc:TaxAmount'),
    invoice.invoiceHash,
    signature,
    certificate.publicKey.export({ format: 'der', type: 'spki' }),
    signatureOf(certificate.raw),
  ]
  expected.forEach((value, index) => {
    // A field that is absent counts as wrong, and each wrong field gets a finding of its own.
    check(
      'invalid-qr',
      fields.get(index + 1)?.equals(Buffer.from(value)) ?? false,
      `Field ${index + 1} of the QR code is not that of the document`,
    )
  })
}

/** Cut out of the text as it stands, with the namespaces declared where they are used. */
const signedPropertiesIn = (xml: string): string =>
  (/<xades:SignedProperties .*?<\/xades:SignedProperties>/s.exec(xml)?.[0] ?? '')
    .replace(' ', ' xmlns:xades="http://uri.etsi.org/01903/v1.3.2#" ')
    .replace(/<ds:\w+/g, '$& xmlns:ds="http://www.w3.org/2000/09/xmldsig#"')
