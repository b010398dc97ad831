import { randomUUID } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { DiagnosticEntry } from '#contract/runtime.ts'
import { replaceFile } from '../files/replace-file.ts'
import { isoNow, nowMs } from '../time/clock.ts'
import { LineFile } from './line-file.ts'
import { lineOf, newestWithin, type PendingRecord, parseRecords, takeBatch } from './pending-records.ts'
import { pruneLines } from './prune-lines.ts'
import { RotatingFile } from './rotating-file.ts'

const JOURNAL_LIMIT = 2 * 1024 * 1024
const QUEUE_LIMIT = 4 * 1024 * 1024
const OLDER_JOURNALS = 4
const BATCH_LIMIT = 30
const RETENTION_MS = 30 * 86_400_000

/** The recipient of entries written now; undefined while the device is not registered. */
export type DeliveryScope = () => string | undefined

/** The journal of all entries on disk, and the queue of those that wait for the upload. */
export class DiagnosticStore {
  readonly #journal: RotatingFile
  readonly #queue: LineFile
  readonly #queueLimit: number
  readonly #deliveryScope: DeliveryScope | undefined
  #writeFailures = 0

  constructor(
    folder: string,
    journalLimit = JOURNAL_LIMIT,
    queueLimit = QUEUE_LIMIT,
    deliveryScope?: DeliveryScope,
  ) {
    this.#journal = new RotatingFile(join(folder, 'events.ndjson'), journalLimit, OLDER_JOURNALS)
    this.#queue = new LineFile(join(folder, 'pending.ndjson'))
    this.#queueLimit = queueLimit
    this.#deliveryScope = deliveryScope
    this.#journal.open()
    this.#queue.open()
  }

  /** `text` is the entry as JSON. Never fails; what could not be written is only counted. */
  append(entry: DiagnosticEntry, text: string): void {
    try {
      const scope = this.#deliveryScope?.()
      const stored = this.#deliveryScope
        ? `${text.slice(0, -1)},"deliveryScope":${JSON.stringify(scope ?? null)}}`
        : text
      const line = Buffer.from(`${stored}\n`)
      this.#journal.append(line)
      if (this.#deliveryScope && (!scope || entry.level === 'info')) return
      if (this.#queue.size + line.length > this.#queueLimit) this.#makeRoom(entry, scope, line.length)
      this.#queue.append(line)
    } catch {
      this.#writeFailures++
    }
  }

  /** The oldest waiting records of the scope, as many as go into one request. */
  batch(limit = BATCH_LIMIT, scope?: string): PendingRecord[] {
    return takeBatch(this.readPending(), limit, scope)
  }

  /** Reads the queue again: it may have grown since the batch was taken. */
  acknowledge(eventIds: readonly string[]): void {
    const arrived = new Set(eventIds)
    this.replacePending(this.readPending().filter(record => !arrived.has(record.eventId)))
  }

  status(): { pending: number; writeFailures: number } {
    return { pending: this.readPending().length, writeFailures: this.#writeFailures }
  }

  /** Drops what is older than 30 days. */
  prune(now = nowMs()): number {
    this.#journal.close()
    this.#queue.close()
    let dropped = 0
    for (const path of [...this.#journal.paths, this.#queue.path]) {
      try {
        dropped += pruneLines(path, now - RETENTION_MS)
      } catch {
        this.#writeFailures++
      }
    }
    return dropped
  }

  readPending(): PendingRecord[] {
    return existsSync(this.#queue.path) ? parseRecords(readFileSync(this.#queue.path, 'utf8')) : []
  }

  replacePending(records: readonly object[]): void {
    this.#queue.close()
    replaceFile(this.#queue.path, records.map(lineOf).join(''))
  }

  /** Drops the oldest half of a full queue, and says so in the queue itself. */
  #makeRoom(entry: DiagnosticEntry, deliveryScope: string | undefined, lineBytes: number): void {
    const waiting = this.readPending()
    const kept = newestWithin(waiting, this.#queueLimit / 2 - lineBytes)
    const { version, sessionId, source } = entry
    const expired = waiting.length - kept.length
    const notice = {
      timestamp: isoNow(),
      level: 'warn',
      scope: 'diagnostics.retention',
      message: `Offline log queue reached its limit; ${expired} oldest queued records expired.`,
      eventId: randomUUID(),
      version,
      sessionId,
      source,
      deliveryScope,
    }
    this.replacePending([notice, ...kept])
  }
}
