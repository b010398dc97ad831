import { DateField } from '#renderer/ui/date-field.tsx'
import { useT } from '#renderer/ui/language.ts'
import { accounting } from './accounting-labels.ts'
import type { ControlsProps } from './view.tsx'

export function PeriodFilter({ books: { filter, setFilter } }: ControlsProps) {
  const t = useT()
  return (
    <>
      <DateField
        type="date"
        label={t(accounting.from)}
        value={filter.from}
        onValueChange={from => setFilter({ from, journalPage: 1 })}
      />
      <DateField
        type="date"
        label={t(accounting.to)}
        value={filter.to}
        onValueChange={to => setFilter({ to, journalPage: 1 })}
      />
    </>
  )
}

/** The last day of the period, for a balance of that day. */
export function AsOfFilter({ books: { filter, setFilter } }: ControlsProps) {
  const t = useT()
  return (
    <DateField
      type="date"
      label={t(accounting.asOf)}
      value={filter.to}
      onValueChange={to => setFilter({ to, journalPage: 1 })}
    />
  )
}
