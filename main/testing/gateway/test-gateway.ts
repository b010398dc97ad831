import { once } from 'node:events'
import { createServer, type IncomingHttpHeaders, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import type { ZATCAEnvironment } from '#main/einvoice/index.ts'
import { type Answer, Refusal } from './answers.ts'
import { CertificateAuthority } from './certificate-authority.ts'
import { Devices } from './devices.ts'
import { type Fault, respond } from './faults.ts'
import type { InspectedInvoice } from './inspect-invoice.ts'
import { InvoiceDesk } from './invoice-desk.ts'

const PATHS: readonly (readonly [ZATCAEnvironment, string])[] = [
  ['sandbox', '/e-invoicing/developer-portal'],
  ['simulation', '/e-invoicing/simulation'],
  ['production', '/e-invoicing/core'],
]

export interface ReceivedRequest {
  readonly env: ZATCAEnvironment | undefined
  /** The method and the path under the environment's: "POST /compliance". */
  readonly call: string
  readonly headers: IncomingHttpHeaders
  readonly body: string
}

interface Occasion {
  /** Only requests whose call contains this. */
  readonly on?: string
  /** Once when absent; Infinity until `behave()`. */
  readonly times?: number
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
class TestGateway {
  readonly requests: ReceivedRequest[] = []
  readonly authority: CertificateAuthority
  readonly #server = createServer((request, response) => {
    this.#serve(request, response).catch(failure => {
      // a client may leave at any time; anything else is a fault of this gateway, and fails the test run
      if (request.complete) throw failure
    })
  })
  readonly listening = once(this.#server.listen(0, '127.0.0.1'), 'listening')
  readonly #environments: Record<ZATCAEnvironment, { devices: Devices; desk: InvoiceDesk }>
  #faults: { fault: Fault; on: string; times: number }[] = []

  constructor(now: () => Date) {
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
    return `http://127.0.0.1:${(this.#server.address() as AddressInfo).port}`
  }

  /** A one-time password, as the authority's portal shows it to the shop's owner. The sandbox takes any. */
  newOtp(env: ZATCAEnvironment): string {
    return this.#environments[env].devices.newOtp()
  }

  /** What was cleared or reported, in the order of arrival. */
  invoices(env: ZATCAEnvironment): readonly InspectedInvoice[] {
    return this.#environments[env].desk.accepted
  }

  misbehave(fault: Fault, { on = '', times = 1 }: Occasion = {}): void {
    this.#faults.push({ fault, on, times })
  }

  behave(): void {
    this.#faults = []
  }

  async [Symbol.asyncDispose](): Promise<void> {
    const closed = new Promise(resolve => this.#server.close(resolve))
    this.#server.closeAllConnections()
    await closed
  }

  async #serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { method, url = '', headers } = request
    const [env, path = ''] = PATHS.find(([, path]) => url.startsWith(`${path}/`)) ?? []
    const received = { env, call: `${method} ${url.slice(path.length)}`, headers, body: await text(request) }
    this.requests.push(received)
    const due = this.#faults.find(({ on, times }) => times > 0 && received.call.includes(on))
    if (due) due.times--
    await respond(response, due?.fault, () => {
      try {
        return this.#answer(received, due?.fault)
      } catch (failure) {
        if (failure instanceof Refusal) return failure.answer
        throw failure
      }
    })
  }

  #answer(received: ReceivedRequest, fault: Fault | undefined): Answer {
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
