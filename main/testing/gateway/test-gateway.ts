import type { ZATCAEnvironment } from '#main/einvoice/index.ts'
import type { Answer } from '../loopback/answer.ts'
import { type ReceivedRequest, TestServer } from '../loopback/test-server.ts'
import { Refusal } from './answers.ts'
import { CertificateAuthority } from './certificate-authority.ts'
import { Devices } from './devices.ts'
import type { Fault } from './faults.ts'
import type { InspectedInvoice } from './inspect-invoice.ts'
import { InvoiceDesk } from './invoice-desk.ts'

const PATHS: readonly (readonly [ZATCAEnvironment, string])[] = [
  ['sandbox', '/e-invoicing/developer-portal'],
  ['simulation', '/e-invoicing/simulation'],
  ['production', '/e-invoicing/core'],
]

interface GatewayRequest extends ReceivedRequest {
  readonly env: ZATCAEnvironment | undefined
}

/** `await using gateway = await startTestGateway()`; `now` is the clock that dates its certificates. */
export async function startTestGateway(now = () => new Date()): Promise<TestGateway> {
  const gateway = new TestGateway(now)
  await gateway.listening
  return gateway
}

/**
 * The tax authority's gateway on the loopback, in all three environments. It is as strict as we know the real one
 * to be; the codes and texts of its refusals are our own.
 */
class TestGateway extends TestServer<GatewayRequest, Fault> {
  readonly authority: CertificateAuthority
  readonly #environments: Record<ZATCAEnvironment, { devices: Devices; desk: InvoiceDesk }>

  constructor(now: () => Date) {
    super()
    this.authority = new CertificateAuthority(now)
    const play = (env: ZATCAEnvironment) => ({
      devices: new Devices(env, this.authority),
      desk: new InvoiceDesk(this.authority),
    })
    this.#environments = {
      sandbox: play('sandbox'),
      simulation: play('simulation'),
      production: play('production'),
    }
  }

  get baseUrl(): string {
    return this.url
  }

  /** A one-time password, as the authority's portal shows it to the shop's owner. The sandbox takes any. */
  newOtp(env: ZATCAEnvironment): string {
    return this.#environments[env].devices.newOtp()
  }

  /** What was cleared or reported, in the order of arrival. */
  invoices(env: ZATCAEnvironment): readonly InspectedInvoice[] {
    return this.#environments[env].desk.accepted
  }

  /** A call is named by the path under its environment's: "POST /compliance". */
  protected override receive(request: ReceivedRequest): GatewayRequest {
    const [env, path = ''] = PATHS.find(([, path]) => request.url.startsWith(`${path}/`)) ?? []
    return { ...request, env, call: request.call.replace(path, '') }
  }

  protected override answer(received: GatewayRequest, fault: Fault | undefined): Answer {
    const { env, headers } = received
    if (!env) throw new Refusal(404, 'Not-Found', 'No such environment')
    if (headers['accept-version'] !== 'V2')
      throw new Refusal(406, 'Invalid-Version', 'Accept-Version must be V2')
    if (headers['content-type'] !== 'application/json')
      throw new Refusal(415, 'Invalid-Content-Type', 'JSON is needed')
    const { devices, desk } = this.#environments[env]
    const call = {
      headers,
      body: jsonIn(received.body),
      flaws: fault?.kind === 'flawed-certificate' ? fault : undefined,
      warnings: fault?.kind === 'warn' ? fault.warnings : undefined,
    }
    switch (received.call) {
      case 'POST /compliance':
        return devices.issueCompliance(call)
      case 'POST /compliance/invoices':
        return desk.check(devices.authenticate(call, 'compliance'), call)
      case 'POST /production/csids':
        return devices.issueProduction(call)
      case 'PATCH /production/csids':
        return devices.renew(call)
      case 'POST /invoices/clearance/single':
        return desk.clear(devices.authenticate(call, 'production'), call)
      case 'POST /invoices/reporting/single':
        return desk.report(devices.authenticate(call, 'production'), call)
      default:
        throw new Refusal(404, 'Not-Found', 'No such call')
    }
  }
}

export type { TestGateway }

function jsonIn(body: string): Record<string, unknown> {
  try {
    return Object(JSON.parse(body))
  } catch {
    throw new Refusal(400, 'Invalid-Request', 'The body is not JSON')
  }
}
