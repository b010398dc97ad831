/*
 * Shows how far the months are closed, with the controls to close one or reopen the last, and the
 * history of closings. The date and the list come from the loaded answer, while only the chosen
 * month and the open dialog are local state. After a closing or a reopening books.reload fetches a
 * new answer, from which the badge, the reopen button and the history follow.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AccountingStatus, MonthCloseSummary } from '#contract/accounting-results.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { formatDate } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { accounting } from '../accounting-labels.ts'
import type { Books } from '../books.ts'
import { ConfirmedButton } from '../confirmed-button.tsx'
import { monthName, monthOptions } from '../names.ts'
import { previousMonth, yearChoices } from './closing.ts'
import { ReopenDialog } from './reopen-dialog.tsx'

interface MonthCloseProps {
  readonly status: AccountingStatus
  readonly closes: readonly MonthCloseSummary[]
  readonly books: Books
}

/**
 * The badge and the history are visible to everyone; the controls need canManage.
 */
export function MonthClose({ status: { lockedThrough }, closes, books }: MonthCloseProps) {
  const t = useT()
  // While something is locked, this takes the id of the first closing in the list that was not
  // reopened. With a reopened closing A followed by a standing B, it gives B's id. If the list
  // holds no standing closing, the locking date itself serves as the name, so reopening stays
  // possible. Without a lock the result is empty whatever the list says.
  const lastClosing = lockedThrough && (closes.find(({ reopenedAt }) => !reopenedAt)?.id ?? lockedThrough)
  return (
    <section>
      <header className="flex flex-wrap items-center justify-between gap-2">
        <h2 className="font-semibold">{t(accounting.closeMonth)}</h2>
        {lockedThrough && (
          <Badge tone="accent">
            {t(accounting.closedThrough)}: {formatDate(lockedThrough)}
          </Badge>
        )}
      </header>
      {books.canManage && <MonthControls lastClosing={lastClosing} books={books} />}
      <p className="text-small text-quiet">{t(accounting.closeMonthHint)}</p>
      {closes.length > 0 && <ClosingHistory closes={closes} />}
    </section>
  )
}

interface MonthControlsProps {
  /** Null while no month is closed. */
  readonly lastClosing: string | null
  readonly books: Books
}

/**
 * Year and month are picked apart but closed together. The year list drops the last of
 * yearChoices, the coming year, so in 2025 it runs from 2021 to 2025. The selects deal in strings,
 * hence the conversions to and from numbers.
 */
function MonthControls({ lastClosing, books }: MonthControlsProps) {
  const t = useT()
  // Starts at the month before the current one, which in January 2025 is December 2024. Both parts
  // sit in one state because they can cross a year together, so each select has to write the other
  // part back unchanged. The function form reads the clock only on the first render.
  const [{ year, month }, setMonth] = useState(() => previousMonth(new Date()))
  const [isReopening, setReopening] = useState(false)
  // The dialog needs both the flag and a closing to undo, so it also disappears when a reload
  // finds nothing locked any more.
  return (
    <>
      <div className="grid grid-cols-[3fr_2fr] gap-3">
        <Field label={t(accounting.monthLabel)}>
          {control => (
            <Select
              {...control}
              options={monthOptions(t)}
              value={String(month)}
              onValueChange={month => setMonth({ year, month: Number(month) })}
            />
          )}
        </Field>
        <Field label={t(accounting.year)}>
          {control => (
            <Select
              {...control}
              options={yearChoices(new Date())
                .slice(0, -1)
                .map(year => ({ value: String(year), text: String(year) }))}
              value={String(year)}
              onValueChange={year => setMonth({ year: Number(year), month })}
            />
          )}
        </Field>
      </div>
      <div className="flex flex-wrap gap-2">
        <ConfirmedButton
          label={t(accounting.closeMonthNow)}
          subject={`${t(accounting.closeMonthNow)}: ${monthName(month, t)} ${year}`}
          question={t(accounting.confirmCloseMonth)}
          send={key => ipcClient.accounting.closeMonth({ year, month }, key)}
          reload={books.reload}
        />
        {lastClosing && <Button onClick={() => setReopening(true)}>{t(accounting.reopenMonth)}</Button>}
      </div>
      {isReopening && lastClosing && (
        <ReopenDialog
          closing={lastClosing}
          onClose={() => setReopening(false)}
          onReopened={() => {
            // The dialog closes first and does not wait for the reload, whose promise is
            // deliberately left unawaited.
            setReopening(false)
            void books.reload()
          }}
        />
      )}
    </>
  )
}

/**
 * Reopened closings stay in the list with their date and, if there is one, the reason. The reason
 * is free text and may run in either direction, so `bdi` keeps it from disturbing the order of the
 * words around it.
 */
function ClosingHistory({ closes }: Pick<MonthCloseProps, 'closes'>) {
  const t = useT()
  return (
    <section className="border-t pt-3">
      <h3 className="mb-1.5 text-small font-medium text-quiet">{t(accounting.closesHistory)}</h3>
      <ul className="space-y-1.5 text-small">
        {closes.map(({ id, year, month, closedAt, reopenedAt, reopenReason }) => (
          <li key={id}>
            <strong>
              {monthName(month, t)} {year}
            </strong>{' '}
            {t(accounting.closedOn)} {formatDate(closedAt)}
            {reopenedAt && (
              <span className="block text-warn">
                {t(accounting.reopenedOn)} {formatDate(reopenedAt)}
                {reopenReason && (
                  <>
                    {' — '}
                    <bdi>{reopenReason}</bdi>
                  </>
                )}
              </span>
            )}
          </li>
        ))}
      </ul>
    </section>
  )
}
