import { once } from 'node:events'
import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { WEB_CALL_HEADER } from '#contract/web-call.ts'
import { createHttpServer, sendJson } from '../http-server.ts'
import { sendScreenFile } from './screen-files.ts'
import { type WebCallInputs, WebCalls } from './web-calls.ts'
import { WebRefusal } from './web-refusal.ts'

const REQUEST_TIMEOUT_MS = 30_000
const HEADERS_TIMEOUT_MS = 15_000
const SECURITY_HEADERS = new Map([
  ['X-Content-Type-Options', 'nosniff'],
  ['Referrer-Policy', 'no-referrer'],
  ['X-Frame-Options', 'DENY'],
])

interface WebServerInputs extends WebCallInputs {
  /** The screens' built files. */
  readonly rendererDir: string
  /** The address under which browsers know the workspace. */
  readonly origin: string
}

/** Serves the screens and their requests to browsers, behind the hosting's reverse proxy. */
export class WebServer {
  readonly #inputs: WebServerInputs
  readonly #host: string
  readonly #calls: WebCalls
  #server: Server | undefined

  constructor(inputs: WebServerInputs) {
    // URL.parse gives null for text that is no URL, and origin drops a path, a trailing slash and
    // a written :443, so an address with any of these is refused. The exact form matters because
    // #isFromScreens compares it with the Origin header as text.
    const url = URL.parse(inputs.origin)
    if (url?.origin !== inputs.origin || url.protocol !== 'https:')
      throw new Error('Cloud requires an exact HTTPS origin')
    this.#inputs = inputs
    this.#host = url.host
    this.#calls = new WebCalls(inputs)
  }

  /** Returns the port that it listens on. */
  async start(port: number): Promise<number> {
    const timeouts = { requestTimeout: REQUEST_TIMEOUT_MS, headersTimeout: HEADERS_TIMEOUT_MS }
    const server = await createHttpServer(timeouts, (request, response) => this.#route(request, response))
    server.listen(port, '127.0.0.1')
    // Rejects if the server emits 'error' first, as when the port is taken; #server then stays
    // undefined.
    await once(server, 'listening')
    this.#server = server
    return (server.address() as AddressInfo).port // a string only for pipes
  }

  async stop(): Promise<void> {
    const server = this.#server
    if (!server) return
    // Cleared before the wait, so that a second stop during it does not close twice.
    this.#server = undefined
    // a closing server no longer times out a request that never ends
    const overdue = setTimeout(() => server.closeAllConnections(), REQUEST_TIMEOUT_MS)
    server.close()
    await once(server, 'close')
    // A timer left pending would keep the process alive for up to 30 seconds after a quick stop.
    clearTimeout(overdue)
  }

  async #route(request: IncomingMessage, response: ServerResponse): Promise<void> {
    response.setHeaders(SECURITY_HEADERS)
    try {
      await this.#answer(request, response)
    } catch (failure) {
      // Once the headers are out, the status can no longer change, so the response is just ended.
      if (response.headersSent || response.destroyed) response.end()
      else if (failure instanceof WebRefusal) sendError(response, failure.status, failure.message)
      else {
        this.#inputs.log(`Cloud request failed: ${failure}`)
        sendError(response, 500, 'SERVER_ERROR')
      }
    }
  }

  async #answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { url = '', method = '', headers } = request
    if (headers.host !== this.#host) throw new WebRefusal(421, 'WRONG_HOST')
    if (url === '/api/invoke') {
      if (method !== 'POST') throw new WebRefusal(405, 'METHOD_NOT_ALLOWED')
      if (!this.#isFromScreens(request)) throw new WebRefusal(403, 'FORBIDDEN')
      // JSON drops undefined, so a call without a result is sent as null.
      const result = (await this.#calls.answer(request, response)) ?? null
      sendJson(response, 200, JSON.stringify({ result }))
    } else {
      if (method !== 'GET' && method !== 'HEAD') throw new WebRefusal(405, 'METHOD_NOT_ALLOWED')
      await sendScreenFile(response, this.#inputs.rendererDir, url, method === 'HEAD')
    }
  }

  #isFromScreens({ headers }: IncomingMessage): boolean {
    // Node keeps incoming header names in lower case, hence the lowered constant. The prefix test
    // also accepts a type with a charset after it.
    return (
      headers.origin === this.#inputs.origin &&
      headers[WEB_CALL_HEADER.toLowerCase()] === '1' &&
      headers['content-type']?.startsWith('application/json') === true
    )
  }
}

const sendError = (response: ServerResponse, status: number, error: string): void =>
  sendJson(response, status, JSON.stringify({ error }))
