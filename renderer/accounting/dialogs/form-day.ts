import { useState } from 'react'
import { localDayOf } from '#common/local-day-of.ts'
import { refusal } from '#contract/domain-error.ts'
import { formMessages } from '#contract/messages/form-messages.ts'

/** The day of a form that is hidden and shown again: today's, unless the user has chosen another. */
export function useFormDay(isShown: boolean): [day: string, setDay: (day: string) => void] {
  const [form, setForm] = useState({ isShown: false, today: '', day: '' })
  if (form.isShown !== isShown) {
    const today = localDayOf(new Date())
    setForm({ isShown, today, day: dayAtShowing(form, today) })
  }
  return [form.day, day => setForm(form => ({ ...form, day }))]
}

/** `last` is what the form held before: the day it was in, and that which it proposed. */
export const dayAtShowing = (
  last: { readonly today: string; readonly day: string },
  today: string,
): string => (last.day && last.day !== last.today ? last.day : today)

/** The day as a request names it; the books know which moment of it they take. Refuses an emptied date. */
export function chosenDay(day: string): string {
  if (!day) throw refusal(formMessages.dayMissing)
  return day
}
