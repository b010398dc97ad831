import type { HoldTicketInput } from '#contract/sales.ts'
import { nowMs } from '#main/runtime/index.ts'

/** A register renews its hold every few seconds, but the timers of a hidden page may run only once a minute. */
const LASTS_MS = 90_000

/**
 * The tickets that registers have open. While a cashier takes the money for one, nobody else records that it was paid in
 * cash. In memory only: a restart closes the registers too.
 */
export class TicketHolds {
  readonly #holds = new Map<string, { readonly saleId: string; readonly endsAtMs: number }>()
  readonly #onRelease: (() => void) | undefined

  constructor(onRelease?: () => void) {
    this.#onRelease = onRelease
  }

  /** Each register holds one ticket at most. Null: it has another cart, or none. */
  note({ register, saleId }: HoldTicketInput): void {
    this.#endLapsed()
    const earlier = this.#holds.get(register)
    if (saleId === null) this.#holds.delete(register)
    else this.#holds.set(register, { saleId, endsAtMs: nowMs() + LASTS_MS })
    if (earlier && earlier.saleId !== saleId) this.#onRelease?.()
  }

  get saleIds(): readonly string[] {
    this.#endLapsed()
    return [...this.#holds.values()].map(({ saleId }) => saleId)
  }

  #endLapsed(): void {
    const now = nowMs()
    for (const [register, { endsAtMs }] of this.#holds) if (endsAtMs <= now) this.#holds.delete(register)
  }
}
