import { recordError } from '../diagnostics/record-error.ts'
import { nowMs, setTimer } from './clock.ts'

export interface JobPlan {
  /** The scope under which a failure is logged. */
  readonly scope: string
  /** Must end soon after the signal aborts: shutdown and restore wait for it. */
  run(signal: AbortSignal): unknown
  /** Absent: the first run comes after `everyMs`. */
  readonly firstAfterMs?: number
  /** The pause between the end of one run and the start of the next. Absent: it runs only when asked. */
  readonly everyMs?: number
}

/** A background job. Its runs never overlap. */
export interface Job {
  /** Runs at once, or right after the run in progress. Resolves when that run has ended; never rejects. */
  runNow(): Promise<void>
  /** Runs after the delay, unless a run is due sooner. A burst of calls causes one run. */
  runAfter(delayMs: number): void
}

/** Runs the work outside the context of whichever request woke the job. */
type Detach = <Result>(work: () => Result) => Result

export class ScheduledJob implements Job {
  readonly #plan: JobPlan
  readonly #detach: Detach
  /** Absent while the job is stopped. */
  #started: AbortController | undefined
  #timer: { readonly dueAt: number; cancel(): void } | undefined
  #lastRun: Promise<void> = Promise.resolve()
  #isQueued = false

  constructor(plan: JobPlan, detach: Detach) {
    this.#plan = plan
    this.#detach = detach
  }

  start(): void {
    this.#started ??= new AbortController()
    const delayMs = this.#plan.firstAfterMs ?? this.#plan.everyMs
    if (delayMs !== undefined) this.runAfter(delayMs)
  }

  stop(): Promise<void> {
    this.#started?.abort()
    this.#started = undefined
    this.#cancelTimer()
    return this.#lastRun
  }

  runNow(): Promise<void> {
    if (!this.#isQueued) {
      this.#isQueued = true
      this.#lastRun = this.#detach(() => this.#lastRun.then(() => this.#run()))
    }
    return this.#lastRun
  }

  runAfter(delayMs: number): void {
    const dueAt = nowMs() + delayMs
    if (!this.#started || (this.#timer && this.#timer.dueAt <= dueAt)) return
    this.#cancelTimer()
    const cancel = setTimer(delayMs, () => {
      this.#timer = undefined
      void this.runNow()
    })
    this.#timer = { dueAt, cancel }
  }

  async #run(): Promise<void> {
    this.#isQueued = false
    const signal = this.#started?.signal
    if (!signal) return
    const { scope, everyMs } = this.#plan
    try {
      await this.#plan.run(signal)
    } catch (failure) {
      const wasStopped = signal.aborted && failure instanceof Error && failure.name === 'AbortError'
      if (!wasStopped) recordError(scope, failure)
    }
    if (everyMs !== undefined) this.runAfter(everyMs)
  }

  #cancelTimer(): void {
    this.#timer?.cancel()
    this.#timer = undefined
  }
}
