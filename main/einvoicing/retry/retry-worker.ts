import type { ZatcaRetryRound } from '#contract/zatca-status.ts'
import { type BackgroundJobs, type Job, recordDiagnostic } from '#main/runtime/index.ts'
import type { RetryRounds } from './retry-rounds.ts'

const FIRST_ROUND_MS = 45_000
const BETWEEN_ROUNDS_MS = 5 * 60_000

/** Runs the retry rounds, one at a time: by the clock, and when somebody asks. */
export class RetryWorker {
  readonly #rounds: RetryRounds
  readonly #job: Job
  #timerReason: 'startup' | 'interval' = 'startup'
  #isRunning = false
  /** Gives the next round to whoever asked for it. */
  #handOver: ((round: Promise<ZatcaRetryRound>) => void) | undefined

  constructor(rounds: RetryRounds, jobs: BackgroundJobs) {
    this.#rounds = rounds
    this.#job = jobs.add({
      scope: 'zatca-retry',
      firstAfterMs: FIRST_ROUND_MS,
      everyMs: BETWEEN_ROUNDS_MS,
      run: signal => {
        const round = this.#run(signal)
        this.#handOver?.(round)
        return round
      },
    })
  }

  /** Null when a round is running already, or the jobs are stopped. Rejects when the round fails. */
  async retryNow(): Promise<ZatcaRetryRound | null> {
    if (this.#isRunning || this.#handOver) return null
    let asked: Promise<ZatcaRetryRound> | undefined
    this.#handOver = round => {
      asked ??= round
    }
    await this.#job.runNow()
    this.#handOver = undefined
    return asked ?? null
  }

  async #run(signal: AbortSignal): Promise<ZatcaRetryRound> {
    const reason = this.#handOver ? 'manual' : this.#timerReason
    if (!this.#handOver) this.#timerReason = 'interval'
    this.#isRunning = true
    try {
      const round = await this.#rounds.run(signal)
      const { resent, issued, stillPending } = round
      if (resent + issued + stillPending > 0)
        recordDiagnostic(
          'info',
          'zatca',
          `retry round (${reason}): resent=${resent} issued=${issued} stillPending=${stillPending}`,
        )
      return round
    } finally {
      this.#isRunning = false
    }
  }
}
