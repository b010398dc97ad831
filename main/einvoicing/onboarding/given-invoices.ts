import type { AuthenticatedUser } from '#contract/access.ts'
import type { ZatcaDeviceAndInvoice } from '#contract/zatca.ts'
import type { ZatcaSubmission } from '#contract/zatca-invoice.ts'
import {
  INITIAL_PREVIOUS_HASH,
  type InvoiceDraft,
  type SignedInvoice,
  type ValidationResults,
} from '#main/einvoice/index.ts'
import type { Db } from '#main/runtime/index.ts'
import type { ZatcaManager } from '../devices/manager.ts'
import { DEVICE_NOT_FOUND, type Failed, failed, type Operation } from '../devices/operation.ts'
import type { GatewayAttempt } from '../devices/send-invoice.ts'
import type { WithIssuanceLock } from '../issuance/issuance-lock.ts'
import { readAnswer } from '../issuance/read-answer.ts'
import { verdictOf } from './compliance-checks.ts'
import { NO_CONFIG } from './gate-checks.ts'
import { journal } from './journal.ts'

/** Invoices that a caller makes up to try a device. They belong to no sale and leave no e-invoice record. */
export class GivenInvoices {
  readonly #db: Db
  readonly #manager: ZatcaManager
  readonly #withIssuanceLock: WithIssuanceLock

  constructor(db: Db, manager: ZatcaManager, withIssuanceLock: WithIssuanceLock) {
    this.#db = db
    this.#manager = manager
    this.#withIssuanceLock = withIssuanceLock
  }

  async checkCompliance(
    { deviceId, invoice }: ZatcaDeviceAndInvoice,
    user: AuthenticatedUser,
  ): Promise<Operation<ValidationResults>> {
    const checked = await this.#manager.checkCompliance(deviceId, draftOf(invoice))
    const results = checked.success ? checked.data : undefined
    const { errors, warnings } = results ? verdictOf(checked) : { errors: [], warnings: [] }
    const outcome = results && results.status !== 'ERROR' ? 'ok' : 'fail'
    journal(this.#db, { user, step: 'compliance', deviceId, environment: null }, outcome, {
      invoiceTypeCode: invoice.invoiceTypeCode,
      status: results?.status ?? null,
      errors,
      warnings,
      error: checked.success ? null : checked.error,
    })
    return checked
  }

  sign(input: ZatcaDeviceAndInvoice): Promise<Operation<SignedInvoice>> {
    return this.#withIssuanceLock(
      () => this.#refusalOf(input) ?? this.#manager.signInvoice(input.deviceId, draftOf(input.invoice)),
    )
  }

  async submit(input: ZatcaDeviceAndInvoice): Promise<Operation<ZatcaSubmission>> {
    const submitted = await this.#withIssuanceLock(
      () => this.#refusalOf(input) ?? this.#manager.submitInvoice(input.deviceId, draftOf(input.invoice)),
    )
    return submitted.success ? { success: true, data: submissionOf(submitted.data) } : submitted
  }

  /** It is signed into the shop's real chain, so it must be this seller's next invoice. */
  #refusalOf({ deviceId, invoice }: ZatcaDeviceAndInvoice): Failed | undefined {
    const state = this.#manager.onboardingState(deviceId)
    if (state && !state.config) return failed(NO_CONFIG)
    const next = this.#manager.nextInChain(deviceId)
    if (!next) return DEVICE_NOT_FOUND
    const { invoiceCounterValue, previousInvoiceHash, seller } = invoice
    // a counter of 0 asks for the next one, as an absent one does
    if (invoiceCounterValue && invoiceCounterValue !== next.icv)
      return failed(`The device's next invoice counter is ${next.icv}, not ${invoiceCounterValue}.`)
    if (previousInvoiceHash && previousInvoiceHash !== (next.pih || INITIAL_PREVIOUS_HASH))
      return failed("The previous invoice hash is not that of the device's last invoice.")
    if (seller.vatNumber !== state?.config?.vatNumber)
      return failed("The seller's VAT number is not the one that the device was set up with.")
    return undefined
  }
}

// safe cast: the types differ only in a party's scheme id, which is written as given and judged by the gateway
const draftOf = (invoice: ZatcaDeviceAndInvoice['invoice']) => invoice as InvoiceDraft

/** Judged like the answer to a sale's e-invoice. Plain data: an error object would lose its message on the way. */
function submissionOf(attempt: GatewayAttempt<SignedInvoice>): ZatcaSubmission {
  const { answer, clearedXmlBase64 } = readAnswer({ success: true, data: attempt })
  const { accepted, error, httpStatus, errors } = answer
  return {
    type: attempt.type,
    accepted,
    signedInvoice: attempt.signedInvoice,
    ...(!attempt.error && { response: attempt.body }),
    ...(error && { error: { message: error, statusCode: httpStatus, zatcaErrors: errors } }),
    ...(clearedXmlBase64 && { clearedXml: Buffer.from(clearedXmlBase64, 'base64').toString() }),
  }
}
