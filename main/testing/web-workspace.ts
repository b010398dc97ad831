/*
 * Runs the hosted web server over a test shop and talks real HTTP to it. Raw requests and those of
 * a browser both go through `sendTo`, which turns Node's answer into a fetch `Response`. Server
 * and shop share the access service, but the server has a router of its own. A test has to call
 * `stop` for the server itself, as the shop's hook ends just the background jobs.
 */
import { request } from 'node:http'
import { WEB_CALL_HEADER } from '#contract/web-call.ts'
import { accessHandlers } from '#main/access/index.ts'
import { WebServer } from '#main/remote/index.ts'
import { RequestRouter, registerHandlers } from '#main/runtime/index.ts'
import { openTestShop } from './test-shop.ts'
import type { Staff } from './test-staff.ts'

export const ORIGIN = 'https://shop.example'

interface WorkspaceOptions {
  readonly staff?: Staff
  readonly rendererDir?: string
  readonly cookiePath?: string
}

interface Sending {
  readonly method?: string
  readonly target?: string
  readonly headers?: Readonly<Record<string, string>>
  /** A POST without one leaves the server waiting for it. */
  readonly body?: string | Buffer
}

/**
 * A shop that is hosted, with browsers that reach it as through the hosting's proxy.
 * Only sign-in and users have handlers, so a test can answer any other channel itself.
 */
export async function openTestWorkspace({ staff, rendererDir = '/', ...inputs }: WorkspaceOptions = {}) {
  const { access } = await openTestShop({ staff })
  const getUser = () => access.authorization.getAuthenticatedUser()
  const router = new RequestRouter()
  router.resolveActorsWith(getUser)
  registerHandlers(router, accessHandlers(access))
  const warnings: string[] = []
  const log = (message: string) => warnings.push(message)
  const server = new WebServer({ ...inputs, rendererDir, origin: ORIGIN, router, getUser, log })
  // Port 0 lets the system pick a free one, so parallel tests don't collide.
  const port = await server.start(0)
  const send = (sending: Sending) => sendTo(port, sending)
  return {
    port,
    router,
    warnings,
    send,
    openBrowser: (address?: string) => new WebBrowser(send, address),
    stop: () => server.stop(),
  }
}

/** Keeps its cookie from one call to the next. */
class WebBrowser {
  readonly #send: (sending: Sending) => Promise<Response>
  readonly #address: string
  cookie = ''

  constructor(send: (sending: Sending) => Promise<Response>, address = '203.0.113.7') {
    this.#send = send
    this.#address = address
  }

  /**
   * Sends the body as it stands, so a test can also post broken JSON or leave out the header that
   * `call` adds.
   */
  async post(body: string | Buffer, fromPage: Readonly<Record<string, string>> = {}): Promise<Response> {
    // `fromPage` comes first, so it can't replace the origin, the cookie or the address.
    const headers = { ...fromPage, origin: ORIGIN, cookie: this.cookie, 'x-real-ip': this.#address }
    const answer = await this.#send({ method: 'POST', target: '/api/invoke', headers, body })
    // Of `sid=1; Path=/` it keeps `sid=1`. The last cookie set wins, and an answer that sets none
    // leaves the old one.
    this.cookie = answer.headers.getSetCookie().at(-1)?.split(';')[0] ?? this.cookie
    return answer
  }

  /** The status and the body that come back. */
  async call(channel: string, ...args: unknown[]): Promise<[status: number, body: unknown]> {
    const fromPage = { 'content-type': 'application/json', [WEB_CALL_HEADER]: '1' }
    const answer = await this.post(JSON.stringify({ channel, args }), fromPage)
    return [answer.status, await answer.json()]
  }
}

function sendTo(port: number, { method = 'GET', target = '/', headers, body }: Sending): Promise<Response> {
  const sent = request({
    port,
    agent: false,
    method,
    path: target,
    headers: { host: new URL(ORIGIN).host, ...headers },
  })
  // Node holds headers back until a body or `end` follows; this sends them and leaves the request
  // open.
  if (body === undefined && method === 'POST') sent.flushHeaders()
  else sent.end(body)
  return new Promise((resolve, reject) => {
    sent.on('error', reject).on('response', async answer => {
      // Appending value by value keeps several `set-cookie` fields apart for `getSetCookie`.
      const fields = new Headers()
      for (const [name, values] of Object.entries(answer.headersDistinct))
        for (const value of values ?? []) fields.append(name, value)
      const content = Buffer.concat(await answer.toArray())
      resolve(new Response(content, { status: answer.statusCode, headers: fields }))
      // Also frees the socket of a POST that was answered without ever being ended.
      sent.destroy()
    })
  })
}
