import { CalendarDays } from 'lucide-react'
import { Popover } from 'radix-ui'
import { type KeyboardEvent, useId, useLayoutEffect, useRef, useState } from 'react'
import { Calendar } from './calendar.tsx'
import { classes } from './classes.ts'
import { dateLabels } from './date-labels.ts'
import type { InputProps } from './input.tsx'
import { useDirection, useT } from './language.ts'
import { LocaleTextInput } from './locale-text-input.tsx'
import { type DateEntryProps, useDateEntry } from './use-date-entry.ts'

export interface DateInputProps
  extends DateEntryProps,
    Pick<InputProps, 'id' | 'aria-invalid' | 'aria-describedby' | 'aria-required'> {
  /** Why the date is refused, besides what is wrong with the date itself. */
  readonly error?: string
  /** The note lies over what is below, so that nothing moves. */
  readonly hasFloatingNote?: boolean
}

/**
 * A date, typed day first or picked from a calendar. Not the browser's own field: that puts the month first wherever
 * the system's region does.
 */
export function DateInput(props: DateInputProps) {
  const { kind, value, onValueChange, min, timeOfDay, error, hasFloatingNote, ...input } = props
  const { 'aria-invalid': isInvalid, 'aria-describedby': description } = input
  const t = useT()
  const direction = useDirection()
  const noteId = useId()
  const field = useRef<HTMLInputElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  const entry = useDateEntry({ kind, value, onValueChange, min, timeOfDay })
  const { text, isTyping, fault } = entry
  const note = fault ?? error

  useLayoutEffect(() => field.current?.setCustomValidity(fault ?? ''), [fault])
  // a date that has been taken is replaced by what is typed next
  useLayoutEffect(() => {
    if (text && !isTyping && document.activeElement === field.current) field.current?.select()
  }, [text, isTyping])

  function onKeyDown(event: KeyboardEvent<HTMLInputElement>) {
    if (event.altKey && event.key === 'ArrowDown') {
      event.preventDefault()
      setIsOpen(true)
    } else entry.onKeyDown(event)
  }
  return (
    <Popover.Root open={isOpen} onOpenChange={setIsOpen}>
      <Popover.Anchor className="relative">
        <LocaleTextInput
          {...input}
          ref={field}
          autoComplete="off"
          spellCheck={false}
          placeholder={t(dateLabels.order)}
          aria-keyshortcuts="Alt+ArrowDown"
          aria-invalid={note ? true : isInvalid}
          aria-describedby={note ? classes(description, noteId) : description}
          className={classes(
            'tabular-nums',
            // digits alone run left to right, and mustn't move for that
            direction === 'rtl' ? 'pl-8! text-right' : 'pr-8! text-left',
          )}
          value={text}
          onChange={event => entry.onType(event.target.value)}
          onFocus={event => event.target.select()}
          onKeyDown={onKeyDown}
          onBlur={entry.onBlur}
        />
        <Popover.Trigger
          aria-label={t(dateLabels.openCalendar)}
          tabIndex={-1} // Tab goes on to the next field; the keyboard opens it with Alt and the arrow
          className="absolute inset-e-0 inset-y-0 flex w-8 items-center justify-center rounded-small text-quiet hover:text-ink [&_svg]:size-4"
          onMouseDown={event => event.preventDefault()} // the field keeps the focus and what was typed
        >
          <CalendarDays aria-hidden />
        </Popover.Trigger>
      </Popover.Anchor>
      {note && (
        <p
          id={noteId}
          role="alert"
          className={classes(
            'mt-1 text-small text-bad',
            hasFloatingNote &&
              'pointer-events-none absolute z-30 w-48 rounded-small border bg-raised px-2.5 py-1.5 shadow-high',
          )}
        >
          {note}
        </p>
      )}
      <Popover.Portal>
        <Popover.Content
          dir={direction}
          align="end"
          sideOffset={4}
          collisionPadding={8}
          aria-label={t(dateLabels.openCalendar)}
          className="z-50 rounded-medium border bg-raised p-2 shadow-high outline-none"
          onOpenAutoFocus={event => {
            // a dialog around it has taken the focus back
            event.preventDefault()
            if (event.currentTarget instanceof HTMLElement)
              event.currentTarget.querySelector<HTMLElement>('[data-day][tabindex="0"]')?.focus()
          }}
          onCloseAutoFocus={event => {
            event.preventDefault()
            // unless a press elsewhere has closed it
            if (document.activeElement === document.body) field.current?.focus()
          }}
        >
          <Calendar
            day={entry.day}
            min={min}
            onPick={day => {
              entry.pickDay(day)
              setIsOpen(false)
            }}
          />
        </Popover.Content>
      </Popover.Portal>
    </Popover.Root>
  )
}
