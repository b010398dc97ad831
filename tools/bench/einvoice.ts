/*
 * Compares the full signing of an invoice with the cryptography that it cannot do without: one
 * hash and one signature. Each case signs once beforehand to get the canonical bytes that the
 * baseline hashes, so both sides work on an invoice of the same size.
 */
import { hash } from 'node:crypto'
import { signMessage } from '#main/einvoice/certificates/curve.ts'
import { parsePrivateKey } from '#main/einvoice/certificates/private-key.ts'
import { signInvoice, unwrap } from '#main/einvoice/index.ts'
import { canonicalizeForSigning } from '#main/einvoice/signing/invoice-hash.ts'
import { credentials } from '#main/einvoice/test-examples.ts'
import { testInvoice } from '#main/testing/test-invoice.ts'
import { compare } from './compare.ts'
import type { Figure } from './figure.ts'

/** Signing as a till does it at every sale: with its checks, its own verification and the QR image. */
export async function measureSigning(): Promise<Figure[]> {
  return [
    await measure('signing an invoice of 5 lines', { lines: 5, aim: 6 }),
    await measure('signing an invoice of 5 lines, without the QR image', { lines: 5, skipQrImage: true }),
    await measure('signing an invoice of 500 lines', { lines: 500 }),
  ]
}

interface Signing {
  readonly lines: number
  readonly aim?: number
  readonly skipQrImage?: boolean
}

async function measure(name: string, { lines, aim, skipQrImage }: Signing): Promise<Figure> {
  const invoice = testInvoice({}, lines)
  // The counter value goes up with the round, 1 for round 0, so no two rounds sign identical
  // content.
  const sign = async (round: number) =>
    unwrap(await signInvoice({ ...invoice, invoiceCounterValue: round + 1 }, { credentials, skipQrImage }))
  const bytes = Buffer.from(unwrap(canonicalizeForSigning((await sign(0)).signedXml)))
  // Parsed once, outside the timing, so the baseline holds no key handling.
  const scalar = parsePrivateKey(credentials.privateKey)
  return compare(name, {
    aim,
    request: sign,
    bare: () => signMessage(hash('sha256', bytes, 'buffer'), scalar),
    reference: 'one bare signature and hash',
  })
}
