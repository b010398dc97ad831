import { useState } from 'react'
import { localDayOf } from '#common/local-day-of.ts'
import { refusal } from '#contract/domain-error.ts'
import { formMessages } from '#contract/messages/form-messages.ts'
import { momentOf } from '#renderer/ui/moment-of.ts'

/**
 * The day of a form that is hidden and shown again: today's, unless the user has chosen another. The last member is
 * when it was shown, for a request that must be the same when it is sent again.
 */
export function useFormDay(isShown: boolean): [day: string, setDay: (day: string) => void, shownAt: Date] {
  const [form, setForm] = useState({ isShown: false, shownAt: new Date(0), today: '', day: '' })
  if (form.isShown !== isShown) {
    const shownAt = new Date()
    const today = localDayOf(shownAt)
    setForm({ isShown, shownAt, today, day: dayAtShowing(form, today) })
  }
  return [form.day, day => setForm(form => ({ ...form, day })), form.shownAt]
}

/** `last` is what the form held before: the day it was in, and that which it proposed. */
export const dayAtShowing = (
  last: { readonly today: string; readonly day: string },
  today: string,
): string => (last.day && last.day !== last.today ? last.day : today)

/** Noon, so that the day is the same in the time zones around the shop's. Refuses an emptied or unfinished date. */
export function noonOf(day: string): string {
  if (!day || day.startsWith('0')) throw refusal(formMessages.dayMissing)
  return momentOf(day, '12:00:00')
}

/** The books take no disposal from the future, and in the morning noon is still to come. */
export function disposalMoment(day: string, now: Date): string {
  const noon = noonOf(day)
  const present = now.toISOString()
  return day === localDayOf(now) && noon > present ? present : noon
}
