/*
 * Shows a month as a grid of days and reports the picked one through `onPick`. One state drives
 * it, the marked day: the month on show is cut from it, and the keys and page buttons move it
 * through `mark`, which keeps it within the allowed range. After a move, an effect brings the
 * focus along. The chosen `day` belongs to the caller, so moving the mark doesn't change it.
 */
import { ChevronLeft, ChevronRight, ChevronsLeft, ChevronsRight } from 'lucide-react'
import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { localDayOf } from '#common/local-day-of.ts'
import { daysLater, monthsLater, weeksOf } from './calendar-days.ts'
import { classes } from './classes.ts'
import { dateLabels } from './date-labels.ts'
import { dateText, monthText } from './date-text.ts'
import { type Label, useDirection, useT } from './language.ts'
import { FIRST_DAY, LAST_DAY } from './typed-date.ts'

/**
 * The order must match the columns of `weeksOf`, whose weeks begin on Sunday.
 */
const WEEKDAYS: readonly Label[] = [
  { en: 'Sun', ar: 'أحد' },
  { en: 'Mon', ar: 'اثنين' },
  { en: 'Tue', ar: 'ثلاثاء' },
  { en: 'Wed', ar: 'أربعاء' },
  { en: 'Thu', ar: 'خميس' },
  { en: 'Fri', ar: 'جمعة' },
  { en: 'Sat', ar: 'سبت' },
]
interface CalendarProps {
  /** The day that is marked at first. */
  readonly day: string
  readonly min?: string
  readonly onPick: (day: string) => void
}

/** One month to pick a day from, by mouse, finger or arrow keys. */
export function Calendar({ day, min, onPick }: CalendarProps) {
  const t = useT()
  const direction = useDirection()
  // `||` and not `??`, so that an empty `min` falls back to `FIRST_DAY` too.
  const first = min || FIRST_DAY
  // Days written as year, month and day sort as texts in the order of time, so plain comparison
  // works. With a `min` of 2026-03-10, a step up from 2026-03-12 gives 2026-03-05, which becomes
  // 2026-03-10.
  const within = (date: string) => (date < first ? first : date > LAST_DAY ? LAST_DAY : date)
  // Read on the first render only: a later change of `day` or `min` doesn't move the mark.
  const [marked, setMarked] = useState(() => within(day))
  const mark = (next: string) => setMarked(within(next))
  const grid = useRef<HTMLTableElement>(null)
  // Derived from the mark and not kept as a state of its own, so the month on show contains the
  // marked day.
  const month = marked.slice(0, 7)
  const today = localDayOf(new Date())

  function onKeyDown(event: KeyboardEvent) {
    // In a right-to-left grid the next day lies to the left. There `forward` is -1, so ArrowLeft
    // on 2026-03-05 goes one day later, to 2026-03-06.
    const forward = direction === 'rtl' ? -1 : 1
    const steps: Readonly<Record<string, () => string>> = {
      ArrowLeft: () => daysLater(marked, -forward),
      ArrowRight: () => daysLater(marked, forward),
      ArrowUp: () => daysLater(marked, -7),
      ArrowDown: () => daysLater(marked, 7),
      // A shorter month takes its last day: from 2026-03-31 this goes to 2026-02-28, and PageDown
      // then leads to 2026-03-28, not back to the 31st. With Shift the step is a year.
      PageUp: () => monthsLater(marked, event.shiftKey ? -12 : -1),
      PageDown: () => monthsLater(marked, event.shiftKey ? 12 : 1),
    }
    const step = steps[event.key]
    if (!step) return
    // Keeps the arrow and page keys from scrolling as well. Other keys have returned by now and
    // keep their usual effect, such as Enter on a day.
    event.preventDefault()
    mark(step())
  }
  // the focus follows the mark, but stays on a button that turns the pages
  useLayoutEffect(() => {
    // A layout effect runs once the new month is in the document, so the button of the marked day
    // can be found. Without the check, a second press of Enter on a page button would land on a
    // day and pick it.
    if (!document.activeElement?.closest('[data-turns-page]'))
      grid.current?.querySelector<HTMLElement>(`[data-day="${marked}"]`)?.focus()
  }, [marked])

  // Turning a page only moves the mark by whole months, and the grid follows. The icon is mirrored
  // in right-to-left screens, so that it points the way the pages go.
  const turn = (label: Label, months: number, icon: ReactNode) => (
    <button
      type="button"
      data-turns-page
      aria-label={t(label)}
      className="flex size-8 items-center justify-center rounded-small text-quiet hover:bg-sunken hover:text-ink rtl:-scale-x-100 [&_svg]:size-4"
      onClick={() => mark(monthsLater(marked, months))}
    >
      {icon}
    </button>
  )
  return (
    <>
      <div className="flex items-center">
        {turn(dateLabels.previousYear, -12, <ChevronsLeft />)}
        {turn(dateLabels.previousMonth, -1, <ChevronLeft />)}
        <p aria-live="polite" className="grow text-center font-semibold">
          {monthText(Number(month.slice(5)), direction)} {month.slice(0, 4)}
        </p>
        {turn(dateLabels.nextMonth, 1, <ChevronRight />)}
        {turn(dateLabels.nextYear, 12, <ChevronsRight />)}
      </div>
      {/* biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: its days take the arrow keys */}
      <table ref={grid} role="grid" className="mt-1 table-fixed tabular-nums" onKeyDown={onKeyDown}>
        <thead>
          <tr>
            {WEEKDAYS.map(weekday => (
              <th key={weekday.en} scope="col" className="h-7 w-10 text-tiny font-medium text-quiet">
                {t(weekday)}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {weeksOf(month).map(week => (
            <tr key={week[0]}>
              {week.map(one => (
                <td key={one} className="p-0">
                  <button
                    type="button"
                    data-day={one}
                    tabIndex={one === marked ? 0 : -1}
                    aria-label={dateText(one, direction)}
                    aria-current={one === today ? 'date' : undefined}
                    aria-pressed={one === day}
                    disabled={one < first || one > LAST_DAY}
                    className={classes(
                      'h-9 w-full rounded-small not-disabled:hover:bg-sunken disabled:opacity-40 aria-pressed:bg-accent! aria-pressed:text-on-accent!',
                      !one.startsWith(month) && 'text-quiet',
                      one === today && 'font-bold text-accent-text',
                    )}
                    onClick={() => onPick(one)}
                  >
                    {Number(one.slice(8))}
                  </button>
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </>
  )
}
