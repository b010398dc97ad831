import type { PostingOutcome } from '#contract/accounting-results.ts'
import { type BackgroundJobs, type Db, type Job, nowMs, recordError } from '#main/runtime/index.ts'
import { seedMissingAccounts } from '../chart/seed-chart.ts'
import { readAccountingSettings } from '../journal/books.ts'
import { postDocuments } from './post-documents.ts'
import { postMovements } from './post-movements.ts'

const ROUTINE_WINDOW_MS = 7 * 86_400_000
const ROUTINE_EVERY_MS = 30_000
const FIRST_AFTER_MS = 5000
const AFTER_ACTIVITY_MS = 1500
const NOTHING: PostingOutcome = { posted: 0, failed: 0 }

interface Pass {
  full: boolean
  outcome: PostingOutcome
  /** Not set where it was cut short by the end of the application, or failed as a whole. */
  isComplete?: true
}

/** Writes the journal entries of whatever has happened in the shop. One pass runs at a time in the whole process. */
export class PostingPasses {
  readonly #db: Db
  readonly #job: Job
  /** The pass that runs next. The first after a start takes everything. */
  #next: Pass | undefined = { full: true, outcome: NOTHING }

  constructor(db: Db, jobs: BackgroundJobs) {
    this.#db = db
    this.#job = jobs.add({
      scope: 'accounting',
      firstAfterMs: FIRST_AFTER_MS,
      everyMs: ROUTINE_EVERY_MS,
      run: signal => this.#run(signal),
    })
  }

  /** Resolves when all that has happened until now is posted, or has failed to be. It never fails itself. */
  async postPending({ full = false } = {}): Promise<PostingOutcome> {
    return (await this.#pass(full)).outcome
  }

  /** For a change that would be wrong without the documents that wait. It fails if they weren't all tried. */
  async postAll(): Promise<void> {
    const { isComplete } = await this.#pass(true)
    if (!isComplete) throw new Error('The waiting documents could not be posted')
  }

  /** After other work in the shop: a burst of requests leads to one pass. */
  notify(): void {
    this.#job.runAfter(AFTER_ACTIVITY_MS)
  }

  async #pass(full: boolean): Promise<Pass> {
    this.#next ??= { full: false, outcome: NOTHING }
    const pass = this.#next
    pass.full ||= full
    await this.#job.runNow()
    return pass
  }

  async #run(signal: AbortSignal): Promise<void> {
    const pass = this.#next ?? { full: false, outcome: NOTHING }
    this.#next = undefined
    try {
      pass.outcome = await this.#post(pass.full, signal)
      pass.isComplete = true
    } catch (failure) {
      if (signal.aborted) return
      recordError('accounting', failure)
      pass.outcome = { posted: 0, failed: 1 }
    }
  }

  async #post(full: boolean, signal: AbortSignal): Promise<PostingOutcome> {
    const db = this.#db
    if (!readAccountingSettings(db).enabled) return NOTHING
    if (full) seedMissingAccounts(db)
    const since = full ? '' : new Date(nowMs() - ROUTINE_WINDOW_MS).toISOString()
    const movements = await postMovements(db, signal)
    const documents = await postDocuments(db, signal, { full, since })
    return { posted: movements.posted + documents.posted, failed: movements.failed + documents.failed }
  }
}
