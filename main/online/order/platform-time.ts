import { isoNow, nowMs } from '#main/runtime/index.ts'
import type { NormalizedOnlineOrder } from './platform-order.ts'

/** As the platform writes times, which are compared as texts. */
export const platformTime = (isoTime: string): string => isoTime.slice(0, 19).replace('T', ' ')

/** The platform leaves out the milliseconds, and what happened here in the same second came before. */
export const lastMomentOf = (time: string): number =>
  Date.parse(`${platformTime(time).replace(' ', 'T')}.999Z`)

/** When the platform last changed the order; now, if it names no time or one to come. */
export function changedAt({ updatedAt }: NormalizedOnlineOrder): string {
  const time = lastMomentOf(updatedAt ?? '')
  return time < nowMs() ? new Date(time).toISOString() : isoNow()
}
