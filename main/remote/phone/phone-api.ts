import type { IncomingHttpHeaders, IncomingMessage } from 'node:http'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { attempt, isDamage, recordDiagnostic } from '#main/runtime/index.ts'
import { AttemptThrottle } from '../attempt-throttle.ts'
import { readBody } from '../web/web-body.ts'
import { WebRefusal } from '../web/web-refusal.ts'
import type { PosSyncStore } from './pos-sync-store.ts'
import { isSameSecret } from './same-secret.ts'
import { BASE_PATH, SERVER_LABEL, serverAddress } from './server-address.ts'
import { readShop } from './shop-routes.ts'
import type { ShopViews } from './shop-views.ts'

const { databaseDamaged } = failureMessages
const MAX_BODY_LENGTH = 4 * 1024
const TRIES_IN_ALL = 100

export interface PhoneApiInputs {
  readonly store: PosSyncStore
  readonly live: ShopViews
  readonly demo: ShopViews
}

export interface PhoneAnswer {
  readonly status: number
  readonly json: string
}

/** Answers the requests of phones. Everything but the exchange of codes needs the phone token. */
export class PhoneApi {
  readonly #inputs: PhoneApiInputs
  readonly #tries = new AttemptThrottle(TRIES_IN_ALL)

  constructor(inputs: PhoneApiInputs) {
    this.#inputs = inputs
  }

  async answer(request: IncomingMessage, port: number): Promise<PhoneAnswer> {
    const url = URL.parse(request.url ?? '', 'http://localhost')
    if (!url) return NOT_FOUND
    const { pathname, searchParams } = url
    switch (`${request.method} ${pathname}`) {
      case `GET ${BASE_PATH}/health`:
        return answerWith(200, this.#health())
      case `POST ${BASE_PATH}/pair`:
        return this.#pair(await this.#readTry(request), port)
      case `POST ${BASE_PATH}/pos/verify`:
        return this.#verifyTrack(await this.#readTry(request))
    }
    if (!pathname.startsWith(BASE_PATH)) return NOT_FOUND
    this.#authenticate(request.headers)
    if (request.method !== 'GET') return NOT_FOUND
    return this.#readShop(pathname.slice(BASE_PATH.length), searchParams)
  }

  #health() {
    const demoMode = this.#inputs.store.getDemoMode()
    return { ok: true, version: '1', name: SERVER_LABEL, demoMode, isDemo: demoMode }
  }

  /** The body of a request that could be a guess. */
  async #readTry(request: IncomingMessage): Promise<Readonly<Record<string, unknown>>> {
    if (!this.#tries.admits(String(request.socket.remoteAddress))) throw new WebRefusal(429, 'TOO_MANY_TRIES')
    return recordIn(await readBody(request, MAX_BODY_LENGTH))
  }

  #pair(body: Readonly<Record<string, unknown>>, port: number): PhoneAnswer {
    // six digits are often typed in two groups
    const code = textOf(body.code ?? body.token).replace(/\s/g, '')
    if (!code) return CODE_REQUIRED
    const redeemed = this.#inputs.store.validateCode(code)
    if ('token' in redeemed)
      return answerWith(200, { token: redeemed.token, baseUrl: serverAddress(port), label: SERVER_LABEL })
    const isWrong = redeemed.reason !== 'EMPTY' && redeemed.reason !== 'NO_TOKEN'
    throw new WebRefusal(isWrong ? 401 : 400, redeemed.reason)
  }

  #verifyTrack(body: Readonly<Record<string, unknown>>): PhoneAnswer {
    const code = textOf(body.code).trim()
    if (!code) return CODE_REQUIRED
    const track = this.#inputs.store.verifyPosCode(code)
    if (!track) throw new WebRefusal(401, 'INVALID_POS_CODE')
    return answerWith(200, { ok: true, track })
  }

  #authenticate({ 'x-pos-sync-token': header, authorization }: IncomingHttpHeaders): void {
    const { store } = this.#inputs
    const token = store.getToken()
    const bearer = /^Bearer (.*)$/.exec(authorization?.trim() ?? '')?.[1]
    if (!token || ![header, bearer].some(each => isSameSecret(String(each ?? '').trim(), token)))
      throw new WebRefusal(401, 'UNAUTHORIZED')
    attempt('pos-sync', () => store.confirmPairing()) // if it can't be saved, the next request tries again
  }

  async #readShop(path: string, parameters: URLSearchParams): Promise<PhoneAnswer> {
    const { store, live, demo } = this.#inputs
    const [shop, ownBranch] = store.getDemoMode() ? [demo, 'branch-main'] : [live, 'default']
    try {
      const found = await readShop(shop, path, parameters, ownBranch)
      return found === undefined ? NOT_FOUND : answerWith(found === null ? 404 : 200, found)
    } catch (failure) {
      recordDiagnostic('error', 'pos-sync', `handler ${path} failed: ${failure}`)
      if (isDamage(failure)) return DAMAGED
      throw new WebRefusal(500, 'INTERNAL')
    }
  }
}

export const answerWith = (status: number, body: unknown): PhoneAnswer => ({
  status,
  json: JSON.stringify(body),
})
const NOT_FOUND = answerWith(404, { error: 'NOT_FOUND' })
const DAMAGED = answerWith(500, { error: 'INTERNAL', message: Object.values(databaseDamaged).join('\n') })
const CODE_REQUIRED = answerWith(400, { error: 'VALIDATION', message: 'code required' })

const textOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : ''

/** Anything that isn't a JSON object counts as an empty one. */
function recordIn(json: string): Readonly<Record<string, unknown>> {
  try {
    const value: unknown = JSON.parse(json)
    return typeof value === 'object' && value !== null ? { ...value } : {}
  } catch {
    return {}
  }
}
