import { findRow, type Reader } from '#main/runtime/index.ts'
import { ONLY_ROW, SYSTEM_DEFAULTS, systemSettings } from './tables.ts'

/** How many days before its expiry a batch raises a warning. */
export const expiryWarningDays = (db: Reader): number =>
  (findRow(db, systemSettings, ONLY_ROW) ?? SYSTEM_DEFAULTS).expiryWarningDays
