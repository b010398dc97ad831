/*
 * Lets the user pick a year, shows its state and closes it after a confirmation. The state of each
 * choice is worked out by yearState from the closed year and today's date, and the same function
 * decides on the hint and the button. So the list, the hint and the button cannot contradict each
 * other within one render.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AccountingStatus } from '#contract/accounting-results.ts'
import { Field } from '#renderer/ui/field.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { accounting } from '../accounting-labels.ts'
import type { Books } from '../books.ts'
import { ConfirmedButton } from '../confirmed-button.tsx'
import { yearChoices, yearState } from './closing.ts'

interface YearCloseProps {
  readonly status: AccountingStatus
  readonly books: Books
}

/**
 * The keys have to match the results of yearState, which index both this table and HINTS.
 */
const STATES = {
  closed: accounting.yearClosed,
  open: accounting.yearOpen,
  notFinished: accounting.yearNotFinished,
}

/**
 * An open year has no hint, as it can be closed; the undefined entry leaves the field without one.
 */
const HINTS = {
  closed: accounting.yearAlreadyClosedHint,
  open: undefined,
  notFinished: accounting.yearNotFinishedHint,
}

export function YearClose({ status: { closedYear }, books }: YearCloseProps) {
  const t = useT()
  const now = new Date()
  // Last year is the latest that can be open, since the current year counts as not finished. If it
  // is closed already, it stays selected and the button is disabled.
  const [year, setYear] = useState(now.getFullYear() - 1)
  // Worked out anew on each render, so after a reload with a higher closedYear the chosen year
  // turns to closed and its button is disabled without any state to reset.
  const state = yearState(year, closedYear, now)
  const hint = HINTS[state]
  const label = `${t(accounting.closeYear)} ${year}`
  return (
    <section>
      <h2 className="font-semibold">{t(accounting.closeYear)}</h2>
      <Field label={t(accounting.year)} hint={hint && t(hint).replaceAll('{year}', String(year))}>
        {control => (
          <Select
            {...control}
            options={yearChoices(now).map(choice => ({
              value: String(choice),
              text: `${choice} — ${t(STATES[yearState(choice, closedYear, now)])}`,
            }))}
            value={String(year)}
            onValueChange={choice => setYear(Number(choice))}
          />
        )}
      </Field>
      <div>
        <ConfirmedButton
          isFinal
          label={label}
          subject={label}
          question={t(accounting.confirmIrreversible)}
          disabled={state !== 'open'}
          send={key => ipcClient.accounting.closeYear({ year }, key)}
          reload={books.reload}
        />
      </div>
      <p className="text-small text-quiet">{t(accounting.closeYearHint)}</p>
    </section>
  )
}
