import { findRow, type Reader } from '#main/runtime/index.ts'
import { ONLY_ROW, SYSTEM_DEFAULTS, systemSettings } from './tables.ts'

const DAY_MS = 86_400_000

/** Until when a batch must expire to raise a warning now. */
export function endOfExpiryWarning(db: Reader, now: string): string {
  const { expiryWarningDays } = findRow(db, systemSettings, ONLY_ROW) ?? SYSTEM_DEFAULTS
  return new Date(Date.parse(now) + expiryWarningDays * DAY_MS).toISOString()
}
