import { AsyncLocalStorage } from 'node:async_hooks'
import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import type { Socket } from 'node:net'
import { refusal } from '#contract/domain-error.ts'
import { phoneMessages } from '#contract/messages/phone-messages.ts'
import type { DesktopHost, OpenPort } from '#host/desktop-host.ts'
import { type BackgroundJobs, type Job, recordDiagnostic } from '#main/runtime/index.ts'
import { createHttpServer, sendJson } from '../http-server.ts'
import { WebRefusal } from '../web/web-refusal.ts'
import { answerWith, type PhoneAnswer, PhoneApi, type PhoneApiInputs } from './phone-api.ts'
import { BASE_PATH, getLanIps, serverAddress } from './server-address.ts'

const PATIENCE_MS = 30_000
const MAX_CONNECTIONS = 100
const FIRST_RETRY_MS = 60_000
const MAX_RETRY_MS = 60 * 60_000
const CROSS_ORIGIN = {
  'access-control-allow-origin': '*',
  'access-control-allow-headers': 'content-type, X-POS-Sync-Token, Authorization',
  'access-control-allow-methods': 'GET, POST, OPTIONS',
}

export interface PosSyncServerInputs extends PhoneApiInputs {
  readonly jobs: BackgroundJobs
  readonly openPort: DesktopHost['openPort']
  /** Undefined if the setting is no port: then the server stays off. */
  readonly port: number | undefined
  /** Opens the port at the start even if no phone is paired. */
  readonly alwaysOn?: boolean
  /** How long a client may take to send a request, and to read on in its answer. */
  readonly patienceMs?: number
}

/** Lets paired phones read the shop over the local network. Its port is closed until a phone is paired. */
export class PosSyncServer {
  readonly store: PhoneApiInputs['store']
  readonly #inputs: PosSyncServerInputs
  readonly #api: PhoneApi
  /** The server outlives the request that opens its port, and the log mustn't name that one for every phone. */
  readonly #detach = AsyncLocalStorage.snapshot()
  #open: OpenPort | undefined
  readonly #connections = new Set<Socket>()
  #starting: Promise<void> | undefined
  readonly #opening: Job
  #retryMs = FIRST_RETRY_MS

  constructor(inputs: PosSyncServerInputs) {
    this.#inputs = inputs
    this.store = inputs.store
    this.#api = new PhoneApi(inputs)
    this.#opening = inputs.jobs.add({ scope: 'pos-sync', run: () => this.#openIfPaired() })
  }

  get isRunning(): boolean {
    return this.#open !== undefined
  }

  get port(): number {
    const { port } = this.#inputs
    if (port === undefined) throw refusal(phoneMessages.phonePortSetting)
    return this.#open?.port ?? port
  }

  get baseUrl(): string {
    return serverAddress(this.port)
  }

  /**
   * Opens the port if a phone has paired before. A failure is only logged, as the shop can trade without phones, and
   * tried again: the keyring may still be locked, or another program may hold the port for a while.
   */
  startIfPaired(): Promise<void> {
    return this.#opening.runNow()
  }

  /** Refuses with what keeps the port closed. */
  async ensureStarted(): Promise<void> {
    if (this.isRunning) return
    this.#starting ??= this.#detach(() => this.#start()).finally(() => {
      this.#starting = undefined
    })
    await this.#starting
  }

  async stop(): Promise<void> {
    await Promise.allSettled([this.#starting])
    const open = this.#open
    if (!open) return
    this.#open = undefined
    open.close()
    for (const connection of this.#connections) connection.destroy()
    await open.closed
  }

  async #openIfPaired(): Promise<void> {
    try {
      if (this.#inputs.alwaysOn || this.store.hasPairedDevice()) {
        await this.ensureStarted()
        log('info', `POS sync started on ${this.port}`)
      } else log('info', 'POS sync idle (no paired phone): LAN port not opened')
    } catch (failure) {
      log('warn', `Failed to start POS sync: ${failure}`)
      this.#opening.runAfter(this.#retryMs)
      this.#retryMs = Math.min(2 * this.#retryMs, MAX_RETRY_MS)
    }
  }

  async #start(): Promise<void> {
    const { port } = this
    this.store.ensureToken() // while it can't be read, every request would fail and fill the log
    const { patienceMs = PATIENCE_MS } = this.#inputs
    const limits = {
      headersTimeout: patienceMs,
      requestTimeout: patienceMs,
      connectionsCheckingInterval: patienceMs / 2,
    }
    const server = await createHttpServer(limits, (request, response) => this.#serve(request, response))
    server.setTimeout(patienceMs)
    server.emit('listening') // from here on it watches over slow clients; the port is the host's
    const receive = (connection: Socket) => this.#admit(server, connection)
    const open = await this.#inputs.openPort(port, receive).catch(failure => {
      server.close()
      throw portRefusal(port, failure)
    })
    this.#open = open
    void open.closed.then(() => {
      server.close()
      if (this.#open === open) this.#openAgain()
    })
    log('info', `POS sync listening on 0.0.0.0:${this.port}${BASE_PATH} ips=${getLanIps().join(',')}`)
  }

  #admit(server: Server, connection: Socket): void {
    if (this.#connections.size === MAX_CONNECTIONS) return void connection.destroy()
    this.#connections.add(connection)
    connection.once('close', () => this.#connections.delete(connection))
    server.emit('connection', connection)
  }

  /** The system has closed the port. */
  #openAgain(): void {
    this.#open = undefined
    log('warn', `POS sync lost its port ${this.port}`)
    this.#opening.runAfter(FIRST_RETRY_MS)
  }

  async #serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    if (request.method === 'OPTIONS') response.writeHead(204, CROSS_ORIGIN).end()
    else {
      const { status, json } = await this.#api.answer(request, this.port).catch(failureAnswer)
      sendJson(response, status, json, CROSS_ORIGIN)
    }
  }
}

function failureAnswer(failure: unknown): PhoneAnswer {
  if (failure instanceof WebRefusal) return answerWith(failure.status, { error: failure.message })
  log('warn', String(failure))
  return answerWith(500, { error: 'INTERNAL', message: String(failure) })
}

function portRefusal(port: number, failure: unknown): Error {
  const code = failure instanceof Error && 'code' in failure ? failure.code : failure
  return code === 'EADDRINUSE'
    ? refusal(phoneMessages.phonePortInUse, { detail: String(port) })
    : refusal(phoneMessages.phonePortClosed, { detail: `${port} (${code})` })
}

const log = (level: 'info' | 'warn', message: string) => recordDiagnostic(level, 'pos-sync', message)
