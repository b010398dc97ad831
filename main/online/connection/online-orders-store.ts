import { readFileSync } from 'node:fs'
import { z } from 'zod'
import type { OnlineOrderMapping, OnlineStatus } from '#contract/online.ts'
import type { SecureStorage } from '#host/desktop-host.ts'
import { isoNow, nowMs, replaceFile } from '#main/runtime/index.ts'
import { normalizeServerUrl } from './addresses.ts'

export const STORE_FILE = 'online-orders.json'
export const MAX_MAPPINGS = 2000
const LONGEST_ERROR = 300

/** A kitchen status that the platform hasn't accepted yet. */
export interface PendingPush {
  readonly onlineOrderId: string
  readonly status: OnlineStatus
  readonly attempts: number
  readonly nextAttemptAt: string
  readonly lastError: string | null
}

export interface ConnectionSettings {
  readonly enabled?: boolean
  /** Null removes it. Any other address than the stored one starts the pull afresh. */
  readonly serverUrl?: string | null
  /** Null or empty removes it. Any token, also the stored one, starts the pull afresh. */
  readonly token?: string | null
  /** The account code under which the connection was made. */
  readonly code?: string | null
}

/** How far the pull has come. The page fields are set while it is in the middle of a walk. */
export interface PullPosition {
  readonly cursor: string | null
  readonly pageCursor: string | null
  readonly pageLatest: string | null
}
const START: PullPosition = { cursor: null, pageCursor: null, pageLatest: null }

const optional = z.string().nullable().catch(null)
const isMapping = (value: unknown): value is OnlineOrderMapping =>
  z.object({ onlineOrderId: z.string(), kitchenOrderId: z.string() }).safeParse(value).success
const isPush = (value: unknown): value is PendingPush =>
  z.object({ onlineOrderId: z.string(), status: z.string(), nextAttemptAt: z.string() }).safeParse(value)
    .success

/** What can't be read counts as absent. */
const storedSchema = z.object({
  version: z.int().catch(1),
  enabled: z.boolean().catch(false),
  serverUrl: optional.transform(address => (address && normalizeServerUrl(address)) || null),
  code: optional,
  /** Encrypted by the system's secure storage, as Base64. */
  tokenCipher: optional,
  tokenHint: optional,
  cursor: optional,
  pageCursor: optional,
  pageLatest: optional,
  mappings: z
    .array(z.unknown())
    .catch([])
    .transform(found => found.filter(isMapping)),
  pendingPushes: z
    .array(z.unknown())
    .catch([])
    .transform(found => found.filter(isPush)),
  lastPullAt: optional,
  lastPushAt: optional,
  lastError: optional,
  lastErrorAt: optional,
})
type Stored = z.infer<typeof storedSchema>

/**
 * The connection to the orders server, and what the polling mode must remember. Every operation that changes
 * something writes the whole file, but for `upsertMapping`.
 */
export class OnlineOrdersStore {
  readonly #path: string
  readonly #secureStorage: SecureStorage | undefined
  /** With the fields that we don't know. */
  readonly #found: object
  readonly #stored: Omit<Stored, 'mappings'>
  /** By online order, the oldest first. */
  readonly #mappings: Map<string, OnlineOrderMapping>

  constructor(path: string, secureStorage?: SecureStorage) {
    this.#path = path
    this.#secureStorage = secureStorage
    this.#found = readStored(path)
    const { mappings, ...stored } = storedSchema.parse(this.#found)
    this.#stored = stored
    this.#mappings = new Map(mappings.toReversed().map(mapping => [mapping.onlineOrderId, mapping]))
  }

  get settings() {
    const { enabled, serverUrl, tokenCipher, tokenHint, code } = this.#stored
    return { enabled, serverUrl, tokenSet: tokenCipher !== null, tokenHint, code }
  }

  get telemetry() {
    const { lastPullAt, lastPushAt, lastError, lastErrorAt } = this.#stored
    return { lastPullAt, lastPushAt, lastError, lastErrorAt }
  }

  /** Fails with "SECURE_STORAGE_UNAVAILABLE" before anything changes: a token is never stored in the clear. */
  saveSettings({ enabled, serverUrl, token, code }: ConnectionSettings): void {
    const cipher = token ? this.#encrypt(token) : null
    const changesServer = serverUrl !== undefined && serverUrl !== this.#stored.serverUrl
    this.#change({
      ...((changesServer || token !== undefined) && START),
      ...(token !== undefined && { tokenCipher: cipher, tokenHint: token ? `…${token.slice(-4)}` : null }),
      ...(serverUrl !== undefined && { serverUrl }),
      ...(enabled !== undefined && { enabled }),
      ...(code !== undefined && { code }),
    })
  }

  /** Null when there is none, or it can't be decrypted now. */
  token(): string | null {
    const { tokenCipher } = this.#stored
    if (tokenCipher === null) return null
    try {
      return this.#secureStorage?.decrypt(Buffer.from(tokenCipher, 'base64')) || null
    } catch {
      return null
    }
  }

  get position(): PullPosition {
    const { cursor, pageCursor, pageLatest } = this.#stored
    return { cursor, pageCursor, pageLatest }
  }

  /** Together with all records that have changed since the last write. */
  checkpointPull(position: PullPosition): void {
    this.#change(position)
  }

  findMapping(onlineOrderId: string): OnlineOrderMapping | undefined {
    return this.#mappings.get(onlineOrderId)
  }

  findByKitchenOrder(kitchenOrderId: string): OnlineOrderMapping | undefined {
    return this.#mappings.values().find(mapping => mapping.kitchenOrderId === kitchenOrderId)
  }

  /**
   * Replaces the order's record in its place, or adds it as the newest. It is written with the next change: the file
   * is long, and an order whose record was lost is pulled again and finds its kitchen order and its sale.
   */
  upsertMapping(mapping: OnlineOrderMapping): void {
    this.#mappings.set(mapping.onlineOrderId, mapping)
    for (const [oldest] of this.#mappings) {
      if (this.#mappings.size <= MAX_MAPPINGS) break
      this.#mappings.delete(oldest)
    }
  }

  /** Newest first. */
  listMappings(): OnlineOrderMapping[] {
    return [...this.#mappings.values()].reverse()
  }

  /** A later status of the same order takes the place of the earlier one. */
  queuePush(onlineOrderId: string, status: OnlineStatus): void {
    const push = { onlineOrderId, status, attempts: 0, nextAttemptAt: isoNow(), lastError: null }
    this.#change({ pendingPushes: [...this.#pushesOfOthers(onlineOrderId), push] })
  }

  allPushes(): readonly PendingPush[] {
    return this.#stored.pendingPushes
  }

  duePushes(): readonly PendingPush[] {
    const now = isoNow()
    return this.#stored.pendingPushes.filter(push => push.nextAttemptAt <= now)
  }

  resolvePush(onlineOrderId: string): void {
    this.#change({ pendingPushes: this.#pushesOfOthers(onlineOrderId) })
  }

  retryPushLater(onlineOrderId: string, error: string, delayMs: number): void {
    const nextAttemptAt = new Date(nowMs() + delayMs).toISOString()
    const lastError = error.slice(0, LONGEST_ERROR)
    this.#change({
      pendingPushes: this.#stored.pendingPushes.map(push =>
        push.onlineOrderId === onlineOrderId
          ? { ...push, attempts: push.attempts + 1, lastError, nextAttemptAt }
          : push,
      ),
    })
  }

  markPull(): void {
    this.#change({ lastPullAt: isoNow() })
  }

  markPush(): void {
    this.#change({ lastPushAt: isoNow() })
  }

  /** Successes leave the last error in place. */
  markError(message: string): void {
    this.#change({ lastError: message.slice(0, LONGEST_ERROR), lastErrorAt: isoNow() })
  }

  #pushesOfOthers(onlineOrderId: string): PendingPush[] {
    return this.#stored.pendingPushes.filter(push => push.onlineOrderId !== onlineOrderId)
  }

  #encrypt(token: string): string {
    if (!this.#secureStorage?.isAvailable()) throw new Error('SECURE_STORAGE_UNAVAILABLE')
    return Buffer.from(this.#secureStorage.encrypt(token)).toString('base64')
  }

  /** Changes nothing in memory if the file can't be written. */
  #change(fields: Partial<Stored>): void {
    const next = { ...this.#found, ...this.#stored, ...fields, mappings: this.listMappings() }
    replaceFile(this.#path, JSON.stringify(next, null, 2))
    Object.assign(this.#stored, fields)
  }
}

function readStored(path: string): object {
  try {
    const stored: unknown = JSON.parse(readFileSync(path, 'utf8'))
    return typeof stored === 'object' && stored !== null && !Array.isArray(stored) ? stored : {}
  } catch {
    return {}
  }
}
