import { type FocusEvent, type KeyboardEvent, useEffect, useState } from 'react'
import { localDayOf } from '#common/local-day-of.ts'
import { toAsciiDigits } from '#common/unicode-text.ts'
import { afterPress } from './after-press.ts'
import { daysLater } from './calendar-days.ts'
import { dateLabels } from './date-labels.ts'
import { dateText } from './date-text.ts'
import { useDirection, useT } from './language.ts'
import type { DayKind } from './meant-day.ts'
import { FIRST_DAY, typedDay, typedMoment } from './typed-date.ts'

export interface DateEntryProps {
  readonly kind: DayKind
  /** A day (`2026-12-31`), with a `timeOfDay` also its time (`2026-12-31T23:59`), or empty. */
  readonly value: string
  readonly onValueChange: (date: string) => void
  /** The first day that is taken. */
  readonly min?: string
  /** Asks for a time as well: this one, unless the user enters another. */
  readonly timeOfDay?: '00:00' | '23:59'
}

interface Entry {
  readonly text: string
  /** What the field held meanwhile: when that is changed from outside, the entry is dropped. */
  readonly value: string
  readonly fault?: string
}

/** What somebody types into a date field, until it is a date that the field takes. */
export function useDateEntry({ kind, value, onValueChange, min, timeOfDay }: DateEntryProps) {
  const t = useT()
  const direction = useDirection()
  const [latest, setEntry] = useState<Entry>()
  const entry = latest?.value === value ? latest : undefined
  if (latest && !entry) setEntry(undefined)
  const shown = value && dateText(value, direction)
  const today = localDayOf(new Date())
  const first = min || FIRST_DAY

  const read = (text: string): string | undefined => {
    if (!text.trim()) return ''
    const held = value || today
    return timeOfDay ? typedMoment(text, held, timeOfDay) : typedDay(text, held, { kind, today, min })
  }
  function faultOf(date: string | undefined): string | undefined {
    if (date === undefined) return t(dateLabels.noSuchDate)
    const day = date.slice(0, 10)
    if (day && day < first) return `${t(dateLabels.notBefore)} ${dateText(first, direction)}`
    return undefined
  }
  function take(date: string) {
    setEntry(undefined)
    if (date !== value) onValueChange(date)
  }
  /** Takes what was typed, or returns why it can't be taken. */
  function settle(): string | undefined {
    if (!entry) return undefined
    const date = read(entry.text)
    const fault = faultOf(date)
    if (date !== undefined && !fault) take(date)
    return fault
  }
  // outside a form the wrong date is gone, and its note lies over the page until the next press
  const isNoteAlone = entry?.fault !== undefined && entry.text === shown
  useEffect(() => {
    if (!isNoteAlone) return
    const drop = () => setEntry(undefined)
    addEventListener('pointerdown', drop, true)
    return () => removeEventListener('pointerdown', drop, true)
  }, [isNoteAlone])

  return {
    text: entry?.text ?? shown,
    isTyping: entry !== undefined,
    fault: entry ? entry.fault : faultOf(value),
    /** The day to start from in a calendar. */
    day: (read(entry?.text ?? '') || value || today).slice(0, 10),
    pickDay: (day: string) => take(read(day) ?? value),

    onType(text: string) {
      const date = read(text)
      // 5/3/20 may become 5/3/2026
      const isWhole = date !== undefined && toAsciiDigits(text).includes(date.slice(0, 4)) && !faultOf(date)
      const next = isWhole ? date : value
      setEntry({ text, value: next })
      if (next !== value) onValueChange(next)
    },
    onKeyDown(event: KeyboardEvent<HTMLInputElement>) {
      const { key, altKey, currentTarget: field } = event
      if (altKey) return
      const fault = key === 'Enter' ? settle() : undefined
      if (fault !== undefined) {
        setEntry({ text: field.value, value, fault })
        // neither on to the next field nor off with the form
        event.preventDefault()
        event.stopPropagation()
      }
      if (key !== 'ArrowUp' && key !== 'ArrowDown') return
      event.preventDefault()
      const date = read(entry?.text ?? shown)
      if (date === undefined) return
      const next = date ? daysLater(date, key === 'ArrowUp' ? 1 : -1) + date.slice(10) : read(today)
      if (next && !faultOf(next)) take(next)
    },
    onBlur({ target }: FocusEvent<HTMLInputElement>) {
      if (document.activeElement === target) return // the whole window has lost the focus
      const fault = settle()
      if (fault === undefined) return
      // a form isn't sent with a wrong date in it; elsewhere the field must show the date that counts
      const text = target.form ? target.value : shown
      afterPress(() => setEntry({ text, value, fault }))
    },
  }
}
