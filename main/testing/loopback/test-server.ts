import { once } from 'node:events'
import {
  createServer,
  type IncomingHttpHeaders,
  type IncomingMessage,
  type Server,
  type ServerResponse,
} from 'node:http'
import { createServer as createSecureServer } from 'node:https'
import type { AddressInfo, Socket } from 'node:net'
import { text } from 'node:stream/consumers'
import { now } from '#main/runtime/index.ts'
import { type Answer, EarlyAnswer } from './answer.ts'
import { type Fault, respond } from './faults.ts'

export interface ReceivedRequest {
  /** The method and a short path: "POST /compliance". */
  readonly call: string
  readonly url: string
  readonly headers: IncomingHttpHeaders
  readonly body: string
}

/** Of `localhost`. With it, a server speaks HTTPS. */
export interface Certificate {
  readonly cert: string
  readonly key: string
}

interface Occasion {
  /** Only requests whose call contains this. */
  readonly on?: string
  /** Once when absent; Infinity until `behave()`. */
  readonly times?: number
}

/** An HTTP server on the loopback that keeps what it received, and misbehaves when a test asks for it. */
export abstract class TestServer<
  Request extends ReceivedRequest = ReceivedRequest,
  /** Faults that change what the server itself answers. */
  OwnFault extends { readonly kind: string } = never,
> {
  readonly requests: Request[] = []
  readonly #connections = new Set<Socket>()
  protected readonly http: Server
  readonly listening: Promise<unknown>
  readonly #origin: string
  #faults: { fault: Fault | OwnFault; on: string; times: number }[] = []

  constructor(certificate?: Certificate) {
    const listener = (request: IncomingMessage, response: ServerResponse) => {
      if (this.takeOver(request, response)) return
      this.#serve(request, response).catch(failure => {
        // a client may leave at any time; anything else is a fault of this server, and fails the test run
        if (request.complete) throw failure
      })
    }
    this.http = certificate ? createSecureServer(certificate, listener) : createServer(listener)
    this.#origin = certificate ? 'https://localhost' : 'http://127.0.0.1'
    this.http.on('connection', socket => {
      this.#connections.add(socket)
      socket.once('close', () => this.#connections.delete(socket))
    })
    this.listening = once(this.http.listen(0, '127.0.0.1'), 'listening')
  }

  /** For a request that is passed on to another server: nothing of it is kept. */
  protected takeOver(_request: IncomingMessage, _response: ServerResponse): boolean {
    return false
  }

  /** Gives a request its short path, and what else tests want to know of it. */
  protected abstract receive(request: ReceivedRequest): Request
  /** Throws an `EarlyAnswer` or answers. */
  protected abstract answer(request: Request, fault: Fault | OwnFault | undefined): Answer

  get url(): string {
    return `${this.#origin}:${(this.http.address() as AddressInfo).port}`
  }

  misbehave(fault: Fault | OwnFault, { on = '', times = 1 }: Occasion = {}): void {
    this.#faults.push({ fault, on, times })
  }

  behave(): void {
    this.#faults = []
  }

  async [Symbol.asyncDispose](): Promise<void> {
    const closed = new Promise(resolve => this.http.close(resolve))
    for (const connection of this.#connections) connection.destroy()
    await closed
  }

  async #serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { method, url = '', headers } = request
    const received = this.receive({ call: `${method} ${url}`, url, headers, body: await text(request) })
    this.requests.push(received)
    response.setHeader('date', now().toUTCString()) // by the clock of the test
    const due = this.#faults.find(({ on, times }) => times > 0 && received.call.includes(on))
    if (due) due.times--
    // safe cast: a kind that `respond` doesn't know is left to the duty
    await respond(response, due?.fault as Fault | undefined, () => {
      try {
        return this.answer(received, due?.fault)
      } catch (failure) {
        if (failure instanceof EarlyAnswer) return failure.answer
        throw failure
      }
    })
  }
}
