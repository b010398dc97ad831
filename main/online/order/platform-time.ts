import { isoNow, nowMs } from '#main/runtime/index.ts'
import type { NormalizedOnlineOrder } from './platform-order.ts'

/** As the platform writes times, which are compared as texts. */
export const platformTime = (isoTime: string): string => isoTime.slice(0, 19).replace('T', ' ')

/** When the platform last changed the order; now, if it names no time or one to come. */
export function changedAt({ updatedAt }: NormalizedOnlineOrder): string {
  // the platform leaves out the milliseconds, and what happened here in the same second came before
  const time = Date.parse(`${platformTime(updatedAt ?? '').replace(' ', 'T')}.999Z`)
  return time < nowMs() ? new Date(time).toISOString() : isoNow()
}
