/*
 * Takes a browser's call from cookie and body to the router's result, and throws a `WebRefusal`
 * for whatever it turns down. `answer` reads the token, then the body, then checks the channel,
 * its handler and the sign-in throttle. The rest runs inside `runInWebRequest`, where `getUser`
 * can find the session. The throttle is the state that requests share.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import { rowOf } from '#contract/channels.ts'
import { wireFormIn } from '#contract/error-payload.ts'
import { webFailures } from '#contract/messages/web-failures.ts'
import { unpackArgument, type WebCall } from '#contract/web-call.ts'
import { hashToken } from '#main/access/index.ts'
import { isoNow, type RequestRouter, type ResolveActor, runInWebRequest } from '#main/runtime/index.ts'
import { AttemptThrottle } from '../attempt-throttle.ts'
import { SessionCookie } from './session-cookie.ts'
import { readWebCall } from './web-body.ts'
import { WebRefusal } from './web-refusal.ts'

const ADDRESS_LENGTH = 64

export interface WebCallInputs {
  readonly router: RequestRouter
  /** The user of the current web request's session. */
  readonly getUser: ResolveActor
  /** Writes a warning. */
  readonly log: (message: string) => void
  readonly cookiePath?: string
}

/** Hands the calls of browsers to the request router, each as the user of its own session. */
export class WebCalls {
  readonly #inputs: WebCallInputs
  /**
   * One for all requests, because the attempts of earlier calls have to be remembered.
   */
  readonly #logins = new AttemptThrottle()
  readonly #cookie: SessionCookie

  constructor(inputs: WebCallInputs) {
    this.#inputs = inputs
    this.#cookie = new SessionCookie(inputs.cookiePath || '/')
  }

  async answer(request: IncomingMessage, response: ServerResponse): Promise<unknown> {
    const address = addressOf(request)
    const token = this.#cookie.read(request.headers.cookie)
    const context = {
      deviceLabel: `browser ${address}`,
      tokenHash: token && hashToken(token),
      setSessionToken: (next?: string) => this.#cookie.write(response, next),
    }
    // `readWebCall` asks this only if the announced length is over 64 KB or missing, so a small
    // call needs no session lookup at that point.
    const hasSession = () => runInWebRequest(context, this.#inputs.getUser) !== null
    const call = await readWebCall(request, hasSession)
    const { channel } = call
    // A channel without a row, or with a row that doesn't mention browsers, counts as closed.
    const { browsers = 'closed' } = rowOf(channel) ?? {}
    if (browsers === 'closed') throw new WebRefusal(403, webFailures.closedToBrowsers.ar)
    if (!this.#inputs.router.answers(channel)) throw new WebRefusal(404, 'NOT_FOUND')
    if (channel === 'auth:login' && !this.#logins.admits(address))
      throw new WebRefusal(429, webFailures.tooManyLogins.ar)
    // The user check has to be inside as well, since `getUser` goes by the current web request.
    return runInWebRequest(context, () => {
      if (browsers === 'signed in') this.#requireUser(channel)
      return this.#run(call)
    })
  }

  async #run(call: WebCall): Promise<unknown> {
    // The first two cases never run the router's handler, yet `answer` refuses them with 404 if
    // none is registered.
    switch (call.channel) {
      case 'auth:bootstrap:status':
        return { required: false } // a hosted workspace starts with its administrator
      case 'diagnostics:get':
        return []
      case 'database:status':
        return this.#withoutPath(await this.#request(call))
      default:
        return this.#request(call)
    }
  }

  #requireUser(channel: string): void {
    const user = this.#inputs.getUser()
    if (!user) throw new WebRefusal(401, 'AUTH_SESSION_EXPIRED')
    const needed = this.#inputs.router.permissionsFirst(channel)
    // An empty list passes, so a channel without such permissions needs just a signed-in user.
    if (!needed.every(permission => user.permissions.includes(permission)))
      throw new WebRefusal(403, 'AUTH_FORBIDDEN')
  }

  async #request({ channel, args, key }: WebCall): Promise<unknown> {
    // The `await` in the return keeps a rejection inside this `try`; without it the raw error
    // would go to the caller.
    try {
      // pushed messages don't reach browsers
      return await this.#inputs.router.request(channel, unpackArgument(args[0]), () => {}, key)
    } catch (failure) {
      this.#inputs.log(`Cloud action failed: ${channel}`)
      throw new WebRefusal(400, wireFormIn(String(failure)) ?? webFailures.actionFailed.ar)
    }
  }

  #withoutPath(status: unknown): unknown {
    // Built afresh instead of copied, so a field such as `filePath` can't slip through.
    return {
      state: (status as { state: unknown }).state, // the channel's schema has checked it
      database: 'sqlite',
      message: 'Cloud workspace',
      pathLabel: 'cloud',
      checkedAt: isoNow(),
    }
  }
}

/**
 * An empty header falls back to the socket's address. The result is both the throttle's key and
 * part of the device label.
 */
const addressOf = ({ headers, socket }: IncomingMessage): string =>
  String(headers['x-real-ip'] || socket.remoteAddress).slice(0, ADDRESS_LENGTH)
