import type { CloudSyncStatus, SyncRunResult } from '#contract/remote.ts'
import { type BackgroundJobs, type Db, type Job, makeAllSyncEventsDue } from '#main/runtime/index.ts'
import { countPending, outboxStatus } from './outbox-status.ts'
import type { CentralServer } from './post-events.ts'
import { isConnected, pushDueEvents } from './push-events.ts'

export interface CentralSyncOptions extends CentralServer {
  readonly db: Db
  readonly jobs: BackgroundJobs
}

/** Empties the outbox to the central server, one push at a time. The shop trades on whether it is reached or not. */
export class SyncWorker {
  readonly #db: Db
  readonly #server: CentralServer
  readonly #job: Job
  /** Whoever asked for the next push. */
  #asked: PromiseWithResolvers<SyncRunResult> | undefined

  constructor({ db, jobs, ...server }: CentralSyncOptions) {
    this.#db = db
    this.#server = server
    this.#job = jobs.add({
      scope: 'sync',
      firstAfterMs: 5000,
      everyMs: 60_000,
      run: signal => this.#run(signal),
    })
  }

  /** Ends every wait for a retry, and pushes the first events. During a push it waits, and then begins another. */
  async syncNow(): Promise<SyncRunResult> {
    this.#asked ??= Promise.withResolvers()
    const asked = this.#asked
    await this.#job.runNow()
    if (this.#asked === asked) {
      this.#asked = undefined
      asked.reject(new Error('Nothing is sent any more: the application is closing.'))
    }
    return asked.promise
  }

  async getStatus(): Promise<CloudSyncStatus> {
    return { enabled: isConnected(this.#server), ...(await outboxStatus(this.#db)) }
  }

  #run(signal: AbortSignal): Promise<unknown> {
    const asked = this.#asked
    this.#asked = undefined
    if (!asked) return pushDueEvents(this.#db, this.#server, signal)
    const run = this.#retryAll(signal)
    asked.resolve(run)
    return run
  }

  async #retryAll(signal: AbortSignal): Promise<SyncRunResult> {
    await makeAllSyncEventsDue(this.#db, signal)
    const counts = await pushDueEvents(this.#db, this.#server, signal)
    return { ...counts, pending: await countPending(this.#db) }
  }
}
