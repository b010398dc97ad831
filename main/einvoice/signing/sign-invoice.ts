/*
 * Turns an invoice into signed XML in a fixed order: validate, write, hash, sign, insert the
 * signature block, fill in the QR payload. The payload contains the signature, so it can only be
 * made after signing, and both insertions land in parts that the hash leaves out. At the end the
 * finished text is hashed again and the signature verified. Inside, each step throws its error
 * through `unwrap`, and `signInvoice` turns whatever was thrown into a failure.
 */
import { toBase64 } from '../base64.ts'
import { SigningError, ValidationError, ZATCAError } from '../errors.ts'
import { formatAmount } from '../invoice/format-decimal.ts'
import type { Invoice } from '../invoice/invoice.ts'
import { validateInvoice } from '../invoice/validate-invoice.ts'
import { generateQRDataURL } from '../qr/qr-image.ts'
import { formatQrTimestamp, generateTLVString } from '../qr/tlv.ts'
import { fail, type Result, reasonOf, resultOf, succeed, unwrap } from '../result.ts'
import { buildInvoiceXml } from '../ubl/invoice-xml.ts'
import { insertUBLExtensions, replaceQrPlaceholder } from './insertions.ts'
import { computeInvoiceHash } from './invoice-hash.ts'
import { derivePublicPoint, verifyInvoiceSignature } from './invoice-signature.ts'
import { resolvePreviousInvoiceHash } from './previous-hash.ts'
import { createUBLExtensions, type UBLExtensions } from './ubl-extensions.ts'

/**
 * Signing reads the certificate and the private key but not the secret.
 */
export interface Credentials {
  readonly certificate: string
  readonly privateKey: string
  readonly secret: string
}

export interface SignInvoiceConfig {
  readonly credentials: Credentials
  /** Wins over the invoice's own. */
  readonly previousInvoiceHash?: string
  /**
   * Written into the block as given, in the form 2027-03-01T11:05:00 (UTC); the current time if
   * absent.
   */
  readonly signingTime?: string
  /** For the sandbox, whose fixed certificate belongs to nobody's key. */
  readonly allowCertificateKeyMismatch?: boolean
  /**
   * Leaves out the picture only: the payload is still made and stands in the XML.
   */
  readonly skipQrImage?: boolean
}

export interface SignedInvoice {
  readonly signedXml: string
  /**
   * Base64 digest of the canonical document without its signature parts, so not a digest of the
   * bytes of `signedXml`.
   */
  readonly invoiceHash: string
  readonly uuid: string
  /** What the gateway receives. */
  readonly invoiceBase64: string
  readonly qrTlvBase64: string
  /** Absent when it was not asked for or could not be made: the invoice is valid without it. */
  readonly qrDataUrl?: string
}

/** Validates, writes, hashes and signs an invoice, and checks its own work before it answers. */
export async function signInvoice(
  invoice: Invoice,
  config: SignInvoiceConfig,
): Promise<Result<SignedInvoice>> {
  try {
    // Settled before validation and writing, so that both see the hash that ends up in the
    // document. The invoice is copied for this and the caller's object stays unchanged.
    const previousInvoiceHash = resolvePreviousInvoiceHash(
      config.previousInvoiceHash,
      invoice.previousInvoiceHash,
    )
    const signed = signDocument({ ...invoice, previousInvoiceHash }, config)
    const image = config.skipQrImage ? undefined : generateQRDataURL(signed.qrTlvBase64)
    // A failed image is dropped without an error, and the key is then missing rather than
    // undefined.
    return succeed(image?.success ? { ...signed, qrDataUrl: image.data } : signed)
  } catch (thrown) {
    // An error of the library keeps its own code and operation, which tell the caller which step
    // failed.
    return fail(thrown instanceof ZATCAError ? thrown : refusal(`Signing failed: ${reasonOf(thrown)}`))
  }
}

function signDocument(invoice: Invoice, config: SignInvoiceConfig): SignedInvoice {
  const messages = validateInvoice(invoice)
  // All messages travel in one error, so the caller can correct them together.
  if (messages.length > 0)
    throw ValidationError.fromFields(messages.map(message => ({ field: 'invoice', message })))

  const unsigned = unwrap(buildInvoiceXml(invoice))
  // Taken while the QR placeholder is still in the text, which is possible because the QR
  // reference is not hashed.
  const invoiceHash = unwrap(computeInvoiceHash(unsigned))
  const { privateKey, certificate } = config.credentials
  const signature = unwrap(
    createUBLExtensions(invoiceHash, { privateKey, certificate, signingTime: config.signingTime }),
  )
  const withSignature = unwrap(insertUBLExtensions(unsigned, signature.ublExtensions))
  const qrTlvBase64 = unwrap(qrPayload(invoice, signature))
  const signedXml = unwrap(replaceQrPlaceholder(withSignature, qrTlvBase64))

  // A single line break added around the block would already show here, since white space outside
  // the excluded elements is hashed.
  assertSameHash(invoiceHash, unwrap(computeInvoiceHash(signedXml)))
  assertVerifies(signature, config)
  return { signedXml, invoiceHash, uuid: invoice.uuid, invoiceBase64: toBase64(signedXml), qrTlvBase64 }
}

/**
 * The hash and signature come from the same object as the block, so the QR code and the XML cannot
 * disagree. A seller without a VAT number gives an empty value, and an exception while encoding,
 * such as for a value that is too long, becomes a failure.
 */
const qrPayload = (
  invoice: Invoice,
  { invoiceHash, signatureValue, certificate }: UBLExtensions,
): Result<string> =>
  resultOf(
    () =>
      generateTLVString({
        sellerName: invoice.seller.registrationName,
        vatNumber: invoice.seller.vatNumber ?? '',
        timestamp: formatQrTimestamp(invoice.issueDate, invoice.issueTime),
        invoiceTotal: formatAmount(invoice.taxInclusiveAmount),
        vatTotal: formatAmount(invoice.taxTotal),
        invoiceHash,
        digitalSignature: signatureValue,
        publicKey: certificate.publicKeyBase64,
        certificateSignature: toBase64(certificate.signature),
      }),
    reason => refusal(`QR encoding failed: ${reason}`),
  )

function assertSameHash(signed: string, final: string): void {
  if (signed !== final)
    throw refusal(
      `Post-signing hash mismatch: signed=${signed} final=${final}. The signature insertion changed the hashed byte stream — this is an SDK bug.`,
    )
}

/**
 * Returns at once if the certificate's key verifies the signature. Otherwise the key derived from
 * the private key tells the two possible causes apart.
 */
function assertVerifies(
  { invoiceHash, signatureValue, certificate }: UBLExtensions,
  config: SignInvoiceConfig,
): void {
  // one verification proves both that the signature is valid and that the key matches the certificate
  if (verifyInvoiceSignature(invoiceHash, signatureValue, certificate.publicPoint)) return
  // Failing with its own key too means the signature is broken, and `allowCertificateKeyMismatch`
  // does not excuse that.
  if (!verifyInvoiceSignature(invoiceHash, signatureValue, derivePublicPoint(config.credentials.privateKey)))
    throw refusal('Post-signing signature verification failed — the produced signature is invalid.')
  // From here on the signature is sound and merely belongs to another key than the certificate's.
  if (config.allowCertificateKeyMismatch !== true)
    throw refusal(
      "The signing certificate's public key does not match the private key — ZATCA will reject this signature. (On the developer sandbox this is expected — its CSID endpoints return a canned certificate; set allowCertificateKeyMismatch: true there.)",
    )
}

const refusal = (message: string): SigningError => new SigningError(message, 'signInvoice')
