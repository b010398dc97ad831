import { isDeepStrictEqual } from 'node:util'
import type { OnlineOrderMapping, OnlineStatus } from '#contract/online.ts'
import type { SecureStorage } from '#host/desktop-host.ts'
import { OPEN_STATUSES } from '#main/restaurant/index.ts'
import { isoNow, nowMs } from '#main/runtime/index.ts'
import { PlatformClock } from '../order/platform-clock.ts'
import { type PendingPush, readStore, type StoredConnection, writeStore } from './store-file.ts'
import { decryptToken, isConnected } from './stored-settings.ts'

export const STORE_FILE = 'online-orders.json'
const MAX_MAPPINGS = 2000
const MAX_ERROR_LENGTH = 300

interface ConnectionSettings {
  readonly enabled?: boolean
  /** Null removes it. Any other address than the stored one starts the pull afresh. */
  readonly serverUrl?: string | null
  /** Null or empty removes it. Any token, also the stored one, starts the pull afresh. */
  readonly token?: string | null
  /** The account code under which the connection was made. */
  readonly code?: string | null
}

/** How far the pull has come. The page fields are set while it is in the middle of a walk. */
interface PullPosition {
  readonly cursor: string | null
  readonly pageCursor: string | null
  readonly pageLatest: string | null
}

const START: PullPosition = { cursor: null, pageCursor: null, pageLatest: null }

/**
 * The connection to the orders server, and what the polling mode must remember. All but the settings is changed in
 * memory and written by `save`: what a crash takes is found again in the database and by the next pull.
 */
export class OnlineOrdersStore {
  readonly #path: string
  readonly #secureStorage: SecureStorage | undefined
  /** Of the server, as long as the process lives. */
  readonly clock = new PlatformClock()
  readonly #stored: Omit<StoredConnection, 'mappings' | keyof PullPosition>
  #position: PullPosition
  /** By online order, the oldest first. */
  readonly #mappings = new Map<string, OnlineOrderMapping>()
  readonly #byKitchenOrder = new Map<string, OnlineOrderMapping>()
  #isSaved = true
  #lastWrite = Promise.resolve()

  constructor(path: string, secureStorage?: SecureStorage) {
    this.#path = path
    this.#secureStorage = secureStorage
    const { mappings, cursor, pageCursor, pageLatest, ...stored } = readStore(path)
    this.#stored = stored
    this.#position = { cursor, pageCursor, pageLatest }
    for (const mapping of mappings.toReversed()) this.#keep(mapping)
  }

  get settings() {
    const { enabled, serverUrl, tokenCipher, tokenHint, code } = this.#stored
    return { enabled, serverUrl, tokenSet: tokenCipher !== null, tokenHint, code }
  }

  get isConnected(): boolean {
    return isConnected(this.#stored)
  }

  /** When this shop first had the connection, saved anew since or not; null if that was before it was noted. */
  get connectedSince(): string | null {
    return this.#stored.connectedSince
  }

  get telemetry() {
    const { lastPullAt, lastPushAt, lastError, lastErrorAt } = this.#stored
    return { lastPullAt, lastPushAt, lastError, lastErrorAt }
  }

  /**
   * Resolves when they are written, and changes nothing if they can't be. Fails with "SECURE_STORAGE_UNAVAILABLE"
   * rather than store a token in the clear.
   */
  async saveSettings({ enabled, serverUrl, token, code }: ConnectionSettings): Promise<void> {
    const cipher = token ? this.#encrypt(token) : null
    const changesServer = serverUrl !== undefined && serverUrl !== this.#stored.serverUrl
    const startsAfresh = changesServer || token !== undefined
    const settings = {
      ...(token !== undefined && { tokenCipher: cipher, tokenHint: token ? `…${token.slice(-4)}` : null }),
      ...(serverUrl !== undefined && { serverUrl }),
      ...(enabled !== undefined && { enabled }),
      ...(code !== undefined && { code }),
    }
    await this.#inTurn(() =>
      this.#write(
        { ...settings, ...this.#firstConnection(settings) },
        startsAfresh ? { ...START } : undefined,
      ),
    )
  }

  /** The server gives this till other orders than before. */
  beginConnection(): Promise<void> {
    return this.#inTurn(() => this.#write({ connectedSince: isoNow() }))
  }

  /** Null when there is none, or it can't be decrypted now. */
  token(): string | null {
    return decryptToken(this.#stored, this.#secureStorage)
  }

  get position(): PullPosition {
    return this.#position
  }

  /**
   * Moves the pull on. Returns false if another connection was saved since the pull read its position `from`: that one
   * starts afresh.
   */
  checkpointPull(from: PullPosition, to: PullPosition): boolean {
    if (from !== this.#position) return false
    if (isDeepStrictEqual(from, to)) return true
    this.#position = to
    this.#isSaved = false
    return true
  }

  findMapping(onlineOrderId: string): OnlineOrderMapping | undefined {
    return this.#mappings.get(onlineOrderId)
  }

  findByKitchenOrder(kitchenOrderId: string): OnlineOrderMapping | undefined {
    return this.#byKitchenOrder.get(kitchenOrderId)
  }

  /** Replaces the order's record in its place, or adds it as the newest. */
  upsertMapping(mapping: OnlineOrderMapping): void {
    this.#keep(mapping)
    this.#isSaved = false
  }

  /** Newest first. */
  listMappings(): OnlineOrderMapping[] {
    return [...this.#mappings.values()].reverse()
  }

  /** A later status of the same order takes the place of the earlier one. */
  queuePush(onlineOrderId: string, status: OnlineStatus): void {
    const others = this.#stored.pendingPushes.filter(push => push.onlineOrderId !== onlineOrderId)
    const push = { onlineOrderId, status, attempts: 0, nextAttemptAt: isoNow(), lastError: null }
    this.#change({ pendingPushes: [...others, push] })
  }

  allPushes(): readonly PendingPush[] {
    return this.#stored.pendingPushes
  }

  duePushes(): readonly PendingPush[] {
    const now = isoNow()
    return this.#stored.pendingPushes.filter(push => push.nextAttemptAt <= now)
  }

  /** Leaves a later one of the same order, which came while this one was under way. */
  resolvePush(resolved: PendingPush): void {
    this.#change({ pendingPushes: this.#stored.pendingPushes.filter(push => push !== resolved) })
  }

  retryPushLater(failed: PendingPush, error: string, delayMs: number): void {
    const later = {
      ...failed,
      attempts: failed.attempts + 1,
      lastError: error.slice(0, MAX_ERROR_LENGTH),
      nextAttemptAt: new Date(nowMs() + delayMs).toISOString(),
    }
    this.#change({ pendingPushes: this.#stored.pendingPushes.map(push => (push === failed ? later : push)) })
  }

  /** An idle shop pulls every few seconds: the time alone is no reason to write the file. */
  markPull(): void {
    this.#stored.lastPullAt = isoNow()
  }

  markPush(): void {
    this.#change({ lastPushAt: isoNow() })
  }

  /** Successes leave the last error in place. The time alone isn't written here either. */
  markError(message: string): void {
    const lastError = message.slice(0, MAX_ERROR_LENGTH)
    if (lastError !== this.#stored.lastError) this.#change({ lastError })
    this.#stored.lastErrorAt = isoNow()
  }

  /** Resolves when everything that has changed until now is written. */
  save(): Promise<void> {
    return this.#inTurn(async () => {
      if (!this.#isSaved) await this.#write({})
    })
  }

  #keep(mapping: OnlineOrderMapping): void {
    this.#mappings.set(mapping.onlineOrderId, mapping)
    this.#byKitchenOrder.set(mapping.kitchenOrderId, mapping)
    if (this.#mappings.size <= MAX_MAPPINGS) return
    // the platform must still hear what becomes of an open order, however old it is
    const isFinished = (record: OnlineOrderMapping) =>
      record !== mapping && !OPEN_STATUSES.includes(record.posStatus)
    const dropped = this.#mappings.values().find(isFinished) ?? [...this.#mappings.values()][0]
    if (!dropped) return
    this.#mappings.delete(dropped.onlineOrderId)
    this.#byKitchenOrder.delete(dropped.kitchenOrderId)
  }

  /** An account goes on with its orders at another address. */
  #firstConnection(settings: Partial<StoredConnection>): Partial<StoredConnection> {
    const { connectedTo, code } = this.#stored
    const next = { ...this.#stored, ...settings }
    if (!isConnected(next) || next.serverUrl === connectedTo) return {}
    const isSameAccount = connectedTo !== null && code !== null && next.code === code
    return { connectedTo: next.serverUrl, ...(!isSameAccount && { connectedSince: isoNow() }) }
  }

  #encrypt(token: string): string {
    if (!this.#secureStorage?.isAvailable()) throw new Error('SECURE_STORAGE_UNAVAILABLE')
    return Buffer.from(this.#secureStorage.encrypt(token)).toString('base64')
  }

  #change(fields: Partial<StoredConnection>): void {
    Object.assign(this.#stored, fields)
    this.#isSaved = false
  }

  #inTurn(write: () => Promise<void>): Promise<void> {
    const written = this.#lastWrite.then(write)
    this.#lastWrite = written.catch(() => {})
    return written
  }

  async #write(settings: Partial<StoredConnection>, position?: PullPosition): Promise<void> {
    const mappings = this.listMappings()
    const next = { ...this.#stored, ...settings, ...(position ?? this.#position), mappings }
    this.#isSaved = true
    try {
      await writeStore(this.#path, next)
    } catch (failure) {
      this.#isSaved = false
      throw failure
    }
    Object.assign(this.#stored, settings)
    this.#position = position ?? this.#position
  }
}
