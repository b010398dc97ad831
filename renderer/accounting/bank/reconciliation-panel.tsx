/*
 * Lets the user tick the lines a bank statement shows and posts the reconciliation once they
 * explain its balance. The typed balance lives in the shared filter, the ticks in this component.
 * `reconciliationOf` derives the sums from both at each render, so the figures, the button and the
 * request agree. A successful post clears ticks and balance; a failed one leaves them for another
 * try.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { ReconciliationView } from '#contract/accounting-results.ts'
import { Button } from '#renderer/ui/button.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { AmountField } from '#renderer/ui/form-fields.tsx'
import { formatDate } from '#renderer/ui/format-date.ts'
import { type Label, useT } from '#renderer/ui/language.ts'
import { ScrollArea } from '#renderer/ui/scroll-area.tsx'
import { accounting } from '../accounting-labels.ts'
import { endOf } from '../period.ts'
import { moneyOf } from '../riyals.ts'
import type { ContentProps } from '../view.tsx'
import { OpenItems } from './open-items.tsx'
import { reconciliationOf } from './reconciliation.ts'

/**
 * One shared empty set. It must not be changed in place, and its type forbids that; `OpenItems`
 * makes a copy for each tick.
 */
const NONE: ReadonlySet<string> = new Set()

export function ReconciliationPanel({ answer: view, asked, books }: ContentProps<ReconciliationView>) {
  const t = useT()
  const { filter, setFilter, change } = books
  // each load starts without ticks: the items may be others
  const [ticks, setTicks] = useState({ view, ids: NONE })
  // The ticks are kept with the view they were made for and compared by identity. A newly loaded
  // view therefore has none from its first render on, without an effect to reset them.
  const ticked = ticks.view === view ? ticks.ids : NONE
  const { statementBalance, selectedCents, differenceCents, isExplained } = reconciliationOf(
    view,
    ticked,
    filter.statementBalance,
  )
  // Reached only through the button, which needs an explained balance, at least one tick and no
  // other change under way. The balance is therefore a number here, and the fallback to 0 just
  // satisfies the types.
  async function reconcile() {
    const request = {
      account: asked.statementAccount,
      statementDate: endOf(asked.statementDate),
      statementBalance: statementBalance ?? 0,
      lineIds: [...ticked],
    }
    // A falsy result means the change did not go through, so everything entered stays.
    if (!(await change(key => ipcClient.accounting.reconcileBank(request, key)))) return
    // Clears the ticks at once instead of waiting for a new view, which also disables the button.
    setTicks({ view, ids: NONE })
    setFilter({ statementBalance: '' })
  }
  return (
    <div className="flex min-h-0 grow flex-col">
      <div className="flex flex-wrap items-start gap-x-6 gap-y-3 border-b px-4 py-3">
        <Figure label={accounting.bookBalance} cents={view.bookBalanceCents} />
        <Figure label={accounting.clearedBalance} cents={view.clearedBalanceCents} />
        <Figure label={accounting.selected} count={ticked.size} cents={selectedCents} />
        <div className="w-40">
          <AmountField
            isSigned
            label={
              <span className="text-small font-normal text-quiet">{t(accounting.statementBalance)}</span>
            }
            value={filter.statementBalance}
            onValueChange={statementBalance => setFilter({ statementBalance })}
          />
        </div>
        <Figure label={common.difference} cents={differenceCents} isBad={!isExplained} />
        {books.canPost && (
          <Button
            look="primary"
            className="ms-auto mt-7"
            disabled={!isExplained || ticked.size === 0 || books.isChanging}
            onClick={reconcile}
          >
            {t(accounting.reconcileNow)}
          </Button>
        )}
      </div>
      <div className="flex min-h-0 grow">
        <OpenItems items={view.open} ticked={ticked} setTicked={ids => setTicks({ view, ids })} />
        {view.history.length > 0 && <History history={view.history} />}
      </div>
    </div>
  )
}

interface FigureProps {
  readonly label: Label
  /**
   * Shown in brackets after the label, even when it is 0; left out, there are no brackets.
   */
  readonly count?: number
  readonly cents: number
  readonly isBad?: boolean
}

function Figure({ label, count, cents, isBad }: FigureProps) {
  const t = useT()
  return (
    <dl>
      <dt className="mb-1.5 text-small leading-5.5 text-quiet">
        {t(label)}
        {count !== undefined && ` (${count})`}
      </dt>
      <dd
        className={classes(
          'flex h-9 items-center text-large font-semibold tabular-nums',
          isBad && 'text-bad',
        )}
      >
        <bdi>{moneyOf(cents)}</bdi>
      </dd>
    </dl>
  )
}

/**
 * The list is the grid. Its items use `contents`, so that the dates and the amounts line up in
 * columns across all rows.
 */
function History({ history }: Pick<ReconciliationView, 'history'>) {
  const t = useT()
  return (
    <ScrollArea label={t(accounting.history)} className="w-64 shrink-0 overflow-y-auto border-s px-4 py-2.5">
      <h3 className="mb-2 text-small font-medium text-quiet">{t(accounting.history)}</h3>
      <ul className="grid grid-cols-[1fr_auto] gap-x-3 gap-y-1.5 tabular-nums">
        {history.map(({ id, statementDate, statementBalanceCents }) => (
          <li key={id} className="contents">
            <span className="text-quiet">{formatDate(statementDate)}</span>
            <bdi className="text-right font-medium">{moneyOf(statementBalanceCents)}</bdi>
          </li>
        ))}
      </ul>
    </ScrollArea>
  )
}
