/*
 * Defines the shell's two built-in notifications and the functions that add them to a list or take
 * them out. None of these functions changes the list it is given; the caller has to store the
 * result.
 */
import type { Label } from '#renderer/ui/language.ts'

export type ShellNotification = {
  /**
   * The identity of a notification: removing and marking as read go by this alone.
   */
  readonly id: string
  readonly level: 'info' | 'warning'
  readonly title: Label
  readonly message: Label
  readonly createdAt: string
  readonly dismissible: boolean
  readonly read?: boolean
}

const branchUnconfigured: ShellNotification = {
  id: 'branch-unconfigured',
  level: 'info',
  title: { en: 'Branch not configured', ar: 'الفرع غير مُعد' },
  message: {
    en: 'Configure branch details in Settings to replace this placeholder context.',
    ar: 'قم بإعداد تفاصيل الفرع من الإعدادات لاستبدال سياق العرض المؤقت.',
  },
  createdAt: '1970-01-01T00:00:00.000Z',
  dismissible: true,
}

const shiftNotStarted: ShellNotification = {
  id: 'shift-not-started',
  level: 'warning',
  title: { en: 'No active shift', ar: 'لا توجد وردية نشطة' },
  message: {
    en: 'Start a shift before completing sales when shift enforcement is enabled.',
    ar: 'ابدأ وردية قبل إتمام المبيعات عند تفعيل اشتراط الوردية.',
  },
  createdAt: '1970-01-01T00:00:01.000Z',
  dismissible: true,
}

/**
 * Copies the constants, so `read` is set on the copies and the originals stay as they are.
 */
export const createInitialNotifications = (): ShellNotification[] =>
  [branchUnconfigured, shiftNotStarted].map(notification => ({ ...notification, read: false }))

/**
 * An unknown id is no error: the result is then a new list with the same entries.
 */
export const without = (list: readonly ShellNotification[], id: string): ShellNotification[] =>
  list.filter(notification => notification.id !== id)

/** Re-adds the no-shift notification as unread, even if dismissed, while a required shift is missing. */
export function withShiftState(
  list: readonly ShellNotification[],
  requireShiftForSales: boolean,
  hasActiveShift: boolean,
): ShellNotification[] {
  // Taking the old entry out first prevents duplicates when this runs repeatedly. The fresh one
  // goes to the front: [branch, shift] becomes [shift, branch] while the shift is missing, and
  // [branch] once it is there.
  const others = without(list, shiftNotStarted.id)
  return requireShiftForSales && !hasActiveShift ? [{ ...shiftNotStarted, read: false }, ...others] : others
}

/** Only ever removes the no-branch notification: once dismissed, it doesn't return. */
export const withBranchState = (
  list: readonly ShellNotification[],
  configured: boolean,
): readonly ShellNotification[] => (configured ? without(list, branchUnconfigured.id) : list)
