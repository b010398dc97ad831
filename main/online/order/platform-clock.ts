import { isoNow, nowMs } from '#main/runtime/index.ts'
import { lastMomentOf } from './platform-time.ts'

/** The platform's clock beside ours: a till's can be wrong by hours. */
export class PlatformClock {
  #aheadMs = 0

  /** Takes the time of an answer that has just come. */
  read(headers: Headers): void {
    const time = Date.parse(headers.get('date') ?? '')
    if (!Number.isNaN(time)) this.#aheadMs = time - nowMs()
  }

  /** A time of the platform by our clock; now, if it names none or one to come. */
  here(time: string): string {
    const ours = lastMomentOf(time) - this.#aheadMs
    return ours < nowMs() ? new Date(ours).toISOString() : isoNow()
  }
}
