/*
 * Offers the fields for the days of the shared filter: both ends of a period, or its last day
 * alone. Both variants write to the same filter, so a day set for a balance is also the end of the
 * period in other views.
 */
import { common } from '#renderer/ui/common-labels.ts'
import { DateField } from '#renderer/ui/date-field.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { accounting } from './accounting-labels.ts'
import type { ControlsProps } from './view.tsx'

export const PeriodFilter = ({ books }: ControlsProps) => (
  <>
    <DayFilter books={books} side="from" label={common.from} />
    <DayFilter books={books} side="to" label={common.to} />
  </>
)

/** The last day of the period, for a balance of that day. */
export const AsOfFilter = ({ books }: ControlsProps) => (
  <DayFilter books={books} side="to" label={accounting.asOf} />
)

interface DayFilterProps extends ControlsProps {
  readonly side: 'from' | 'to'
  readonly label: Label
}

/**
 * Any new day sends the journal back to page 1, since the page shown before may not exist in the
 * new period.
 */
function DayFilter({ books: { filter, setFilter }, side, label }: DayFilterProps) {
  const t = useT()
  return (
    <DateField
      label={t(label)}
      value={filter[side]}
      onValueChange={day => setFilter({ [side]: day, journalPage: 1 })}
    />
  )
}
