/*
 * Reduces the current shift to the status, label and id that the shell store keeps. The label is
 * finished text in one language, so a change of direction calls for mapping the shift again.
 */
import type { ShiftStatusSummary } from '#contract/shifts.ts'
import { shifts } from '#renderer/cashdesk/shift-labels.ts'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { type Direction, shellLabel } from '#renderer/ui/language.ts'
import type { ShiftSummary } from './shell-store.ts'

/** What the header shows of the acting user's shift. */
export function mapShiftStatusToShell(
  { currentShift }: Pick<ShiftStatusSummary, 'currentShift'>,
  direction: Direction = 'ltr',
): ShiftSummary {
  if (!currentShift) return { status: 'none', label: shellLabel(shifts.notStarted, direction), shiftId: null }
  // For example "Open since 07/03/2026, 08:05:09".
  const label = `${shellLabel(shifts.openSince, direction)} ${formatDateTime(currentShift.openedAt)}`
  return { status: 'active', label, shiftId: currentShift.id }
}
