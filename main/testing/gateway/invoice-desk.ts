/*
 * Judges the invoices that devices send to the test gateway and keeps the accepted ones. The
 * inspect function reads a call's body and gathers errors, and verdict turns errors and warnings
 * into the answer, unless a Refusal cuts this short. A compliance check only leaves its mark on
 * the device. Clearing and reporting share #receive, which records an invoice with both the desk,
 * to find repeated UUIDs, and the device, to check the chain of hashes.
 */
import { hash } from 'node:crypto'
import type { Answer } from '../loopback/answer.ts'
import { type Finding, Refusal, validationResults } from './answers.ts'
import type { CertificateAuthority } from './certificate-authority.ts'
import { type Call, type Device, mayIssue, type Use } from './devices.ts'
import { type InspectedInvoice, inspectInvoice } from './inspect-invoice.ts'
import { readQrFields, writeQrFields } from './qr-fields.ts'

/**
 * Base64 of the 64 hex digits as text, not of the 32 bytes of the hash. The invoice with counter 1
 * must name it as its previous hash.
 */
const FIRST_HASH = btoa(hash('sha256', '0', 'hex'))

interface InvoiceCall extends Call {
  /** Added to those that the invoice itself causes. */
  readonly warnings?: readonly Finding[]
}

/** Where the invoices of one environment are checked, cleared and reported. */
export class InvoiceDesk {
  /** Cleared or reported, in the order of arrival. */
  readonly accepted: InspectedInvoice[] = []
  readonly #authority: CertificateAuthority

  constructor(authority: CertificateAuthority) {
    this.#authority = authority
  }

  check(device: Device, call: InvoiceCall): Answer {
    const { invoice, errors } = inspect(device, 'compliance', call)
    // A passed check enters neither the accepted invoices nor the chain, so its UUID and counter
    // stay free.
    if (invoice && errors.length === 0) device.passedChecks.push(invoice)
    return verdict(errors, call.warnings ?? [])
  }

  clear(device: Device, call: InvoiceCall): Answer {
    if (call.headers['clearance-status'] !== '1')
      throw new Refusal(400, 'Missing-Clearance-Status', 'Clearance-Status must be 1')
    return this.#receive(device, call, true, invoice => ({
      clearanceStatus: invoice ? 'CLEARED' : 'NOT_CLEARED',
      clearedInvoice: invoice ? Buffer.from(this.#stamped(invoice)).toString('base64') : null,
    }))
  }

  report(device: Device, call: InvoiceCall): Answer {
    return this.#receive(device, call, false, invoice => ({
      reportingStatus: invoice ? 'REPORTED' : 'NOT_REPORTED',
    }))
  }

  #receive(
    device: Device,
    call: InvoiceCall,
    standard: boolean,
    outcome: (accepted?: InspectedInvoice) => object,
  ): Answer {
    const { invoice, errors } = inspect(device, 'production', call)
    if (invoice && invoice.standard !== standard)
      errors.push({
        code: 'wrong-endpoint',
        message: 'Standard invoices are cleared, simplified ones reported',
      })
    if (!invoice || errors.length > 0) return verdict(errors, [], outcome())

    // Searches the invoices of all devices in this environment. The same UUID with the same hash
    // is a repeat and ends in 409; with another hash it gets 400.
    const earlier = this.accepted.find(({ uuid }) => uuid === invoice.uuid)
    if (earlier?.invoiceHash === invoice.invoiceHash)
      throw new Refusal(409, 'duplicate-invoice', 'This invoice was accepted before')
    if (earlier)
      return verdict([{ code: 'duplicate-uuid', message: 'Another invoice has this UUID' }], [], outcome())

    // Must run before the pushes: once the invoice is in the device's list, its own counter would
    // be found there and reported as repeated.
    const warnings = [...chainWarnings(device, invoice), ...(call.warnings ?? [])]
    this.accepted.push(invoice)
    device.invoices.push(invoice)
    return verdict([], warnings, outcome(invoice))
  }

  /** With a QR code of the gateway's own, so that a test can tell it from the device's. */
  #stamped({ xml, qr, invoiceHash }: InspectedInvoice): string {
    const fields = readQrFields(qr)
    // Map.set keeps the place of a field that is already there, so the order of the tags survives.
    // The signature goes in as base64 text, the key in field 8 as plain DER.
    fields.set(7, Buffer.from(this.#authority.sign(Buffer.from(invoiceHash, 'base64')).toString('base64')))
    fields.set(8, this.#authority.publicKey.export({ format: 'der', type: 'spki' }))
    fields.delete(9)
    return xml.replace(qr, writeQrFields(fields))
  }
}

function inspect(device: Device, use: Use, { body: { invoiceHash, uuid, invoice } }: Call) {
  if (typeof invoiceHash !== 'string' || typeof uuid !== 'string' || typeof invoice !== 'string')
    throw new Refusal(400, 'Invalid-Request', 'invoiceHash, uuid and invoice are needed')
  const found = inspectInvoice(
    { invoiceHash, uuid, invoice },
    { vatNumber: device.request.vatNumber, keys: device.keys[use] },
  )
  if (found.invoice && !mayIssue(device, found.invoice.standard))
    found.errors.push({
      code: 'invalid-invoice-type',
      message: 'The certificate does not cover this kind of invoice',
    })
  return found
}

/** Invoices may arrive in any order, so a link is checked once both of its ends are here. */
function chainWarnings(
  { invoices }: Device,
  { counter, previousHash, invoiceHash }: InspectedInvoice,
): Finding[] {
  const numbered = (wanted: number) => invoices.find(invoice => invoice.counter === wanted)
  const before = counter === 1 ? FIRST_HASH : numbered(counter - 1)?.invoiceHash
  const after = numbered(counter + 1)?.previousHash
  if (numbered(counter))
    return [{ code: 'repeated-counter', message: `The counter ${counter} was used before` }]
  // A neighbour that has not arrived is replaced by the invoice's own value, so that side passes.
  // If 3 arrives before 2, nothing is said; when 2 follows, its hash must equal the previousHash
  // of 3.
  const linked = (before ?? previousHash) === previousHash && (after ?? invoiceHash) === invoiceHash
  return linked ? [] : [{ code: 'broken-chain', message: `The chain of hashes is broken at ${counter}` }]
}

/**
 * Errors outweigh warnings: with an error the status is 400, with warnings alone 202, with neither
 * 200.
 */
const verdict = (errors: readonly Finding[], warnings: readonly Finding[], more?: object): Answer => ({
  status: errors.length > 0 ? 400 : warnings.length > 0 ? 202 : 200,
  body: { validationResults: validationResults(errors, warnings), ...more },
})
