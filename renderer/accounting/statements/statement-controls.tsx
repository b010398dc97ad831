/*
 * Provides the controls above three of the statements: buttons that open a task dialog through
 * books.open, and inputs that edit the shared filter through setFilter. Nothing is loaded or saved
 * here; a filter edit changes the question in useBooks, which then loads anew. Buttons that lead
 * to changes depend on books.canManage.
 */
import { Plus, SquarePen } from 'lucide-react'
import { Button } from '#renderer/ui/button.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { accounting } from '../accounting-labels.ts'
import { monthOptions } from '../names.ts'
import { PeriodFilter } from '../period-filter.tsx'
import type { ControlsProps } from '../view.tsx'

/**
 * The chart has no filter, so without the right to manage there is nothing to show.
 */
export function ChartControls({ books }: ControlsProps) {
  const t = useT()
  if (!books.canManage) return null
  return (
    <Button look="primary" onClick={() => books.open({ kind: 'account' })}>
      <Plus />
      {t(accounting.newAccount)}
    </Button>
  )
}

/**
 * The period stays usable for those who may not manage; only the button goes.
 */
export function CenterControls({ books }: ControlsProps) {
  const t = useT()
  return (
    <>
      <PeriodFilter books={books} />
      {books.canManage && (
        <Button onClick={() => books.open({ kind: 'center' })}>
          <Plus />
          {t(accounting.newCenter)}
        </Button>
      )}
    </>
  )
}

/**
 * The year stays in the filter as typed text, so a half-typed one can stand in the field, and
 * becomes a number when the report is asked for. The month is a number in the filter but a string
 * in the select, hence the conversion both ways; 0 means the whole year.
 */
export function BudgetControls({ books }: ControlsProps) {
  const t = useT()
  const { filter, setFilter } = books
  return (
    <>
      <Input
        type="number"
        aria-label={t(accounting.year)}
        className="max-w-20"
        value={filter.budgetYear}
        onChange={event => setFilter({ budgetYear: event.target.value })}
      />
      <Select
        aria-label={t(accounting.month)}
        options={[{ value: '0', text: t(accounting.wholeYear) }, ...monthOptions(t)]}
        value={String(filter.budgetMonth)}
        onValueChange={month => setFilter({ budgetMonth: Number(month) })}
      />
      {books.canManage && (
        <Button onClick={() => books.open({ kind: 'budget' })}>
          <SquarePen />
          {t(accounting.editBudget)}
        </Button>
      )}
    </>
  )
}
