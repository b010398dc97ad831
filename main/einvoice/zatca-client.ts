import { EGS } from './egs.ts'
import type { EGSState, EGSUnitInfo } from './egs-records.ts'
import type { ZATCAEnvironment } from './environment.ts'
import { ConfigurationError } from './errors.ts'
import type { GatewayFailure, GatewayOptions } from './gateway/api-client.ts'
import { clearInvoice, reportInvoice } from './gateway/calls.ts'
import type { CSID } from './gateway/csid-response.ts'
import {
  type ClearanceAnswer,
  fieldOf,
  type ReportingAnswer,
  type ValidationResults,
} from './gateway/records.ts'
import { type Invoice, type InvoiceDraft, isStandardSubType } from './invoice/invoice.ts'
import { fail, type Result, succeed } from './result.ts'
import { resolvePreviousInvoiceHash } from './signing/previous-hash.ts'
import { type SignedInvoice, type SignInvoiceConfig, signInvoice } from './signing/sign-invoice.ts'
import { trace } from './trace.ts'

export interface ZATCAClientState {
  readonly egsState: EGSState
  /** Of the last signed invoice; absent before the first. */
  readonly previousInvoiceHash?: string
  readonly invoiceCounter: number
}

interface ZATCAClientOptions {
  readonly env: ZATCAEnvironment
  readonly egsUnit: EGSUnitInfo
  readonly state?: Partial<ZATCAClientState>
  readonly solutionName?: string
  readonly gateway?: GatewayOptions
}

type Submission = {
  readonly type: 'clearance' | 'reporting'
  readonly signedInvoice: SignedInvoice
} & (
  | {
      readonly accepted: true
      readonly response: ClearanceAnswer | ReportingAnswer
      readonly clearedXml?: string
    }
  | { readonly accepted: false; readonly error: GatewayFailure }
)

/** The library for one device: its unit, and the chain of counter and hash that joins its invoices. */
export class ZATCAClient {
  readonly #egs: EGS
  readonly #solutionName: string
  #invoiceCounter = 0
  #previousInvoiceHash: string | undefined
  #signChain: Promise<unknown> = Promise.resolve()

  constructor({ env, egsUnit, state, solutionName, gateway }: ZATCAClientOptions) {
    trace('client', `Constructor - env: ${env} solutionName: ${solutionName}`)
    this.#egs = new EGS(egsUnit, env, gateway)
    this.#solutionName = solutionName ?? 'ZATCA-SDK'
    if (state) this.restoreState(state)
    trace('client', 'Constructor completed')
  }

  getState(): ZATCAClientState {
    return {
      egsState: this.#egs.getState(),
      previousInvoiceHash: this.#previousInvoiceHash,
      invoiceCounter: this.#invoiceCounter,
    }
  }

  restoreState({ egsState, previousInvoiceHash, invoiceCounter }: Partial<ZATCAClientState>): void {
    if (egsState) this.#egs.setState(egsState)
    this.#previousInvoiceHash = previousInvoiceHash
    this.#invoiceCounter = invoiceCounter ?? 0
  }

  getInvoiceCounter(): number {
    return this.#invoiceCounter
  }

  getPreviousInvoiceHash(): string | undefined {
    return this.#previousInvoiceHash
  }

  getEGS(): EGS {
    return this.#egs
  }

  /** Without compliance checks, which only the sandbox lets pass. */
  async onboard(otp: string): Promise<Result<CSID>> {
    const started = await this.startOnboarding(otp)
    return started.success ? this.finishOnboarding() : started
  }

  async startOnboarding(otp: string): Promise<Result<CSID>> {
    const request = this.#egs.ensureCSRForCurrentKey(this.#solutionName)
    return request.success ? this.#egs.issueComplianceCertificate(otp) : request
  }

  /** Signs with the compliance certificate and leaves the chain as it is. */
  async checkInvoiceCompliance(invoice: InvoiceDraft): Promise<Result<ValidationResults>> {
    const credentials = this.#egs.getComplianceCredentials()
    if (!credentials)
      return fail(new ConfigurationError('No compliance credentials. Call startOnboarding() first.'))
    const signed = await this.#signWith(this.prepareInvoice(invoice), { credentials, skipQrImage: true })
    if (!signed.success) return signed
    return this.#egs.checkInvoiceCompliance(signed.data.signedXml, signed.data.invoiceHash, signed.data.uuid)
  }

  finishOnboarding(): Promise<Result<CSID>> {
    return this.#egs.issueProductionCertificate()
  }

  renewCertificate(otp: string): Promise<Result<CSID>> {
    return this.#egs.renewCertificate(otp, this.#solutionName)
  }

  /** Runs the task once all earlier ones have ended, however they ended. */
  withSignChainLock<Data>(task: () => Promise<Data>): Promise<Data> {
    const outcome = this.#signChain.then(() => task())
    this.#signChain = Promise.allSettled([outcome])
    return outcome
  }

  prepareInvoice(invoice: InvoiceDraft): Invoice {
    return {
      ...invoice,
      invoiceCounterValue: invoice.invoiceCounterValue || this.#invoiceCounter + 1,
      previousInvoiceHash: resolvePreviousInvoiceHash(invoice.previousInvoiceHash, this.#previousInvoiceHash),
    }
  }

  /** Moves the chain on when it succeeds; the caller then saves `getState()`. */
  sign(invoice: InvoiceDraft): Promise<Result<SignedInvoice>> {
    return this.withSignChainLock(async () => {
      const credentials = this.#egs.getCredentials()
      if (!credentials)
        return fail(new ConfigurationError('Not onboarded. Call onboard() first or restore state.'))
      const prepared = this.prepareInvoice(invoice)
      const signed = await this.#signWith(prepared, { credentials })
      if (!signed.success) return signed
      this.#invoiceCounter = prepared.invoiceCounterValue
      this.#previousInvoiceHash = signed.data.invoiceHash
      return signed
    })
  }

  /**
   * Succeeds once the invoice is signed, accepted or not: its counter is spent.
   * To try again, send `signedInvoice` with `clearInvoice` or `reportInvoice`; this would sign it anew.
   */
  async submitInvoice(invoice: InvoiceDraft): Promise<Result<Submission>> {
    const signed = await this.sign(invoice)
    if (!signed.success) return signed
    const signedInvoice = signed.data
    const { invoiceHash, uuid, invoiceBase64 } = signedInvoice
    const type = isStandardSubType(invoice.invoiceSubType) ? 'clearance' : 'reporting'
    const send = type === 'clearance' ? clearInvoice : reportInvoice
    const answer = await send(this.#egs.getAPIClient(), { invoiceHash, uuid, invoice: invoiceBase64 })
    if (!answer.success) return succeed({ type, accepted: false, signedInvoice, error: answer.error })
    const clearedXml = type === 'clearance' ? clearedXmlIn(answer.data) : undefined
    return succeed({ type, accepted: true, signedInvoice, response: answer.data, clearedXml })
  }

  #signWith(invoice: Invoice, config: SignInvoiceConfig): Promise<Result<SignedInvoice>> {
    return signInvoice(invoice, {
      ...config,
      allowCertificateKeyMismatch: this.#egs.getEnvironment() === 'sandbox',
    })
  }
}

function clearedXmlIn(answer: unknown): string | undefined {
  const cleared = fieldOf(answer, 'clearedInvoice')
  return cleared && typeof cleared === 'string' ? Buffer.from(cleared, 'base64').toString() : undefined
}
