import { AsyncLocalStorage } from 'node:async_hooks'
import { hash } from 'node:crypto'
import { setImmediate } from 'node:timers/promises'
import { sql } from 'drizzle-orm'
import { AuthDomainError, refusal } from '#contract/domain-error.ts'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { requestKeySchema } from '#contract/request-key.ts'
import { type Db, findRow, insertRow, isDamage, type Tx } from '../database/index.ts'
import { recordError } from '../diagnostics/index.ts'
import { ProgrammingError } from '../programming-error.ts'
import type { BackgroundJobs } from '../time/background-jobs.ts'
import { nowMs } from '../time/clock.ts'
import { domainErrorOf } from './boundary.ts'
import { answeredRequests } from './tables.ts'

const KEPT_MS = 14 * 86_400_000
const HOUR_MS = 3_600_000
const ROWS_AT_ONCE = 500

/** One press of a button on a screen, however often it is sent. */
interface KeyedRequest {
  readonly key: string
  readonly userId: string
  readonly channel: string
  readonly payload: unknown
}

interface Run extends Omit<KeyedRequest, 'payload'> {
  readonly contentHash: string
  isKept: boolean
}

const currentRun = new AsyncLocalStorage<Run>()

/**
 * Stores the answer in the transaction of the change, for when the same request comes again, and returns it. Every
 * operation whose channel `takesKey` ends its transaction with this. What can be long is kept as an id or nothing, and
 * read again by the handler's `answerAgain`. A request without a key stores nothing.
 */
export function keepAnswer<Answer>(tx: Tx, answer: Answer): Answer {
  const run = currentRun.getStore()
  if (!run) return answer
  if (run.isKept) throw new ProgrammingError(`${run.channel} keeps a second answer`)
  const { key: id, userId, channel, contentHash } = run
  insertRow(tx, answeredRequests, {
    id,
    userId,
    channel,
    contentHash,
    answer: JSON.stringify(answer ?? null),
  })
  run.isKept = true
  return answer
}

/** Carries out each keyed request once, and answers it as often as it comes. */
export class AnsweredRequests {
  readonly #db: Db
  readonly #running = new Map<string, Promise<unknown>>()

  constructor(db: Db) {
    this.#db = db
  }

  async answer(
    request: KeyedRequest,
    carryOut: () => unknown,
    answerAgain = (kept: unknown) => kept,
  ): Promise<unknown> {
    const { key, userId, channel, payload } = request
    if (!requestKeySchema.safeParse(key).success) throw refusal(failureMessages.requestKeyInvalid)
    // the first run may still be under way, and may yet be refused
    for (let running = this.#running.get(key); running; running = this.#running.get(key))
      await Promise.allSettled([running])
    const run = {
      key,
      userId,
      channel,
      contentHash: hash('sha256', JSON.stringify(payload ?? null)),
      isKept: false,
    }
    const earlier = findRow(this.#db, answeredRequests, key)
    if (earlier) return answerAgain(keptBy(earlier, run))
    const running = currentRun.run(run, async () => carryOut())
    this.#running.set(key, running)
    try {
      const answer = await running
      // the change is made, so this is no refusal
      if (!run.isKept) recordError(channel, new ProgrammingError(`${channel} has not kept its answer`))
      return answer
    } catch (failure) {
      if (isDamage(failure)) recordError(channel, failure)
      const refusal = isDamage(failure) ? domainErrorOf(failure) : failure
      // so the screen needn't ask what became of this press
      if (refusal instanceof AuthDomainError && !run.isKept) refusal.isRecorded ??= false
      throw refusal
    } finally {
      this.#running.delete(key)
    }
  }

  /** No page stays open that long with a press that has no answer. */
  forgetOld(jobs: BackgroundJobs): void {
    jobs.add({ scope: 'answered-requests', everyMs: HOUR_MS, run: signal => this.#deleteOld(signal) })
  }

  async #deleteOld(signal: AbortSignal): Promise<void> {
    const oldest = new Date(nowMs() - KEPT_MS).toISOString()
    while (!signal.aborted && this.#db.transaction(tx => deleteSome(tx, oldest)) === ROWS_AT_ONCE)
      await setImmediate()
  }
}

function deleteSome(tx: Tx, oldest: string): number {
  const { seq, createdAt } = answeredRequests
  const some = sql`SELECT ${seq} FROM ${answeredRequests} WHERE ${createdAt} < ${oldest} LIMIT ${ROWS_AT_ONCE}`
  const { changes } = tx.run(sql`DELETE FROM ${answeredRequests} WHERE ${seq} IN (${some})`)
  return Number(changes)
}

/** Refuses the use of a key for anything but the request that it came with. */
function keptBy(earlier: typeof answeredRequests.$inferSelect, run: Run): unknown {
  if (earlier.userId !== run.userId || earlier.channel !== run.channel)
    throw refusal(failureMessages.recordedByAnother, { isRecorded: true })
  if (earlier.contentHash !== run.contentHash)
    throw refusal(failureMessages.recordedOtherwise, { isRecorded: true })
  return JSON.parse(earlier.answer)
}
