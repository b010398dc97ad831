/*
 * Keeps the devices of one gateway environment and leads each from a one-time password to its
 * certificates. `issueCompliance` creates a device, `issueProduction` asks for its compliance
 * certificate and its passed checks, and `renew` asks for its production certificate. All three
 * end in `#issue`, which records the new credentials, and `authenticate` finds the device by them
 * on later calls. `passedChecks` and `invoices` start empty and are filled by the code that uses
 * these devices.
 */
import { type KeyObject, randomBytes, randomInt } from 'node:crypto'
import type { ZATCAEnvironment } from '#main/einvoice/index.ts'
import type { Answer } from '../loopback/answer.ts'
import { Refusal } from './answers.ts'
import type { CertificateAuthority, CertificateFlaws } from './certificate-authority.ts'
import { type CertificateRequest, readCertificateRequest } from './certificate-request.ts'
import type { InspectedInvoice } from './inspect-invoice.ts'

// spelled out again, not imported: the library's own could be wrong
const TEMPLATES = {
  sandbox: 'TSTZATCA-Code-Signing',
  simulation: 'PREZATCA-Code-Signing',
  production: 'ZATCA-Code-Signing',
}

export type Use = 'compliance' | 'production'

export interface Device {
  readonly request: CertificateRequest
  readonly complianceRequestId: number
  /** The device's key by each of its certificates: an invoice signed before a renewal stays good. */
  readonly keys: Record<Use, Map<string, KeyObject>>
  /**
   * Decides whether a production certificate may be issued: outside the sandbox each kind of
   * document has to be in here once.
   */
  readonly passedChecks: InspectedInvoice[]
  readonly invoices: InspectedInvoice[]
}

export interface Call {
  readonly headers: Readonly<Record<string, unknown>>
  readonly body: Readonly<Record<string, unknown>>
  readonly flaws?: CertificateFlaws
}

/** The devices of one environment, and the certificates that they are given. */
export class Devices {
  readonly #env: ZATCAEnvironment
  readonly #authority: CertificateAuthority
  readonly #passwords = new Set<string>()
  /**
   * The key is the whole Authorization header, so finding it proves the certificate and the secret
   * together.
   */
  readonly #byAuthorization = new Map<unknown, { device: Device; use: Use }>()
  /**
   * One sequence for the request ids of compliance and production; the first one given out is
   * 1234567890001.
   */
  #lastRequestId = 1_234_567_890_000

  constructor(env: ZATCAEnvironment, authority: CertificateAuthority) {
    this.#env = env
    this.#authority = authority
  }

  newOtp(): string {
    // The upper bound is excluded, so a password has six digits and no leading zero.
    const otp = String(randomInt(100_000, 1_000_000))
    this.#passwords.add(otp)
    return otp
  }

  authenticate({ headers }: Call, use: Use): Device {
    const known = this.#byAuthorization.get(headers.authorization)
    // An unknown or missing header gives `undefined`, which differs from both uses, so this one
    // comparison also refuses strangers.
    if (known?.use !== use)
      throw new Refusal(401, 'Unauthorized', `A ${use} certificate and its secret are needed`)
    return known.device
  }

  issueCompliance(call: Call): Answer {
    const request = this.#admit(call)
    const keys = { compliance: new Map(), production: new Map() }
    // Each call makes a new device, even for a request that was sent before.
    const device = {
      request,
      complianceRequestId: ++this.#lastRequestId,
      keys,
      passedChecks: [],
      invoices: [],
    }
    return this.#issue(device, 'compliance', request, call)
  }

  issueProduction(call: Call): Answer {
    const device = this.authenticate(call, 'compliance')
    // Compared as text without conversion: `"1234567890001"` is accepted, the same id as a JSON
    // number is not.
    if (call.body.compliance_request_id !== String(device.complianceRequestId))
      throw new Refusal(
        400,
        'Invalid-ComplianceRequest',
        'compliance_request_id is not the text of this request id',
      )
    const missing = this.#env === 'sandbox' ? [] : missingChecks(device)
    if (missing.length > 0)
      throw new Refusal(400, 'Missing-ComplianceSteps', `Not passed yet: ${missing.join(', ')}`)
    return this.#issue(device, 'production', device.request, call)
  }

  renew(call: Call): Answer {
    const device = this.authenticate(call, 'production')
    const request = this.#admit(call)
    // By now `#admit` has used up the password, so a renewal refused here needs a new one.
    if (request.vatNumber !== device.request.vatNumber)
      throw new Refusal(400, 'Invalid-CSR', 'The request names another taxpayer')
    // The device stays the same object, so its invoices and the keys of its older certificates
    // carry over.
    return this.#issue(device, 'production', request, call)
  }

  /** A one-time password is used up by the request that it lets in. */
  #admit({ headers, body }: Call): CertificateRequest {
    if (!headers.otp) throw new Refusal(400, 'Missing-OTP', 'The OTP header is missing')
    const request = readCertificateRequest(body.csr)
    if (request.template.name !== TEMPLATES[this.#env])
      throw new Refusal(
        400,
        'Invalid-CSR',
        `The template ${request.template.name} is not that of this environment`,
      )
    // The order matters: `delete` is true only for a password that was still open, and it runs
    // last, so a request refused for its form or template doesn't cost one. The sandbox takes any
    // password that isn't empty.
    const admitted =
      this.#env === 'sandbox' || (request.template.printable && this.#passwords.delete(String(headers.otp)))
    if (!admitted) throw new Refusal(400, 'Invalid-OTP', 'The one-time password is not valid')
    return request
  }

  #issue(device: Device, use: Use, request: CertificateRequest, { flaws }: Call): Answer {
    // Sandbox devices share the sample, whose key is not theirs. A test that passes flaws gets a
    // certificate of its own even there.
    const certificate =
      this.#env === 'sandbox' && !flaws ? this.#authority.sample : this.#authority.issue(request, flaws)
    const body = certificate.toString('base64')
    // Base64 twice over: the certificate's DER is encoded once for the body and again for the
    // token.
    const binarySecurityToken = btoa(body)
    const secret = randomBytes(32).toString('base64')
    // all of a sandbox device's certificates are the same one, so there the newest key counts
    device.keys[use].set(body, request.key)
    // Built just as a client sends it, with the token as user name and the secret as password.
    // Earlier entries are not removed, so credentials from before a renewal still let the device
    // in.
    this.#byAuthorization.set(`Basic ${btoa(`${binarySecurityToken}:${secret}`)}`, { device, use })
    // A compliance answer repeats the device's own id, the one that `issueProduction` expects
    // back.
    const requestID = use === 'compliance' ? device.complianceRequestId : ++this.#lastRequestId
    return { status: 200, body: { requestID, tokenType: 'X509v3', binarySecurityToken, secret } }
  }
}

/**
 * The first digit stands for standard invoices and the second for simplified ones: `1000` allows
 * only the standard kind.
 */
export const mayIssue = ({ request }: Device, standard: boolean): boolean =>
  request.invoiceTypes[standard ? 0 : 1] === '1'

/**
 * A device with `0100` that has passed only a simplified 388 still lacks simplified 381 and 383.
 * With `1100` six checks are needed.
 */
const missingChecks = (device: Device): string[] =>
  [true, false]
    .filter(standard => mayIssue(device, standard))
    .flatMap(standard =>
      ['388', '381', '383']
        .filter(
          code =>
            !device.passedChecks.some(passed => passed.standard === standard && passed.typeCode === code),
        )
        .map(code => `${standard ? 'standard' : 'simplified'} ${code}`),
    )
