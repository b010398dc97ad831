/*
 * Reads the single row of shift settings and hands out just the one field that the summary has.
 */
import type { ShiftSettingsSummary } from '#contract/shifts.ts'
import { findRow, mustExist, type Reader } from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { shiftSettings } from '../tables.ts'

export function readShiftSettings(db: Reader): ShiftSettingsSummary {
  const { requireShiftForSales } = mustExist(findRow(db, shiftSettings, ONLY_ROW))
  return { requireShiftForSales }
}
