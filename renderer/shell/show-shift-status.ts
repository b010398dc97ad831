import type { ShiftStatusSummary } from '#contract/shifts.ts'
import type { Direction } from '#renderer/ui/language.ts'
import { useShellStore } from './shell-store.ts'
import { mapShiftStatusToShell } from './shift-summary.ts'

/** Brings the header's shift label and the "No active shift" notice up to date. */
export function showShiftStatus(status: ShiftStatusSummary, direction: Direction): void {
  const { setShift, syncShiftNotifications } = useShellStore.getState()
  setShift(mapShiftStatusToShell(status, direction))
  syncShiftNotifications(status.settings.requireShiftForSales, status.currentShift !== null)
}
