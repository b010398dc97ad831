import { AsyncLocalStorage } from 'node:async_hooks'
import { type Job, type JobPlan, ScheduledJob } from './job.ts'

/** All background work of the process. Create it outside any request: its jobs run in the context it was made in. */
export class BackgroundJobs {
  readonly #jobs: ScheduledJob[] = []
  readonly #detach = AsyncLocalStorage.snapshot()
  #isStopped = false

  add(plan: JobPlan): Job {
    const job = new ScheduledJob(plan, this.#detach)
    this.#jobs.push(job)
    if (!this.#isStopped) job.start()
    return job
  }

  /** Aborts the runs in progress and resolves when they have ended. Nothing runs until `resume`. */
  async stop(): Promise<void> {
    this.#isStopped = true
    await Promise.all(this.#jobs.map(job => job.stop()))
  }

  /** For a restore that was refused after it had stopped the jobs. */
  resume(): void {
    this.#isStopped = false
    for (const job of this.#jobs) job.start()
  }
}
