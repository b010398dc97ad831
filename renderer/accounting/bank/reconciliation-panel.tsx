import { useMemo, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { ReconciliationItem, ReconciliationView } from '#contract/accounting-results.ts'
import { Button } from '#renderer/ui/button.tsx'
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { AmountField } from '#renderer/ui/form-fields.tsx'
import { formatDate } from '#renderer/ui/format-date.ts'
import { type Label, useT } from '#renderer/ui/language.ts'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { accounting } from '../accounting-labels.ts'
import type { Translate } from '../names.ts'
import { endOf } from '../period.ts'
import { moneyOf } from '../riyals.ts'
import type { ContentProps } from '../view.tsx'
import { reconciliationOf } from './reconciliation.ts'

const NONE: ReadonlySet<string> = new Set()

export function ReconciliationPanel({ answer: view, asked, books }: ContentProps<ReconciliationView>) {
  const t = useT()
  const { filter, setFilter, change } = books
  // each load starts without ticks: the items may be others
  const [ticks, setTicks] = useState({ view, ids: NONE })
  const ticked = ticks.view === view ? ticks.ids : NONE
  const { statementBalance, selectedCents, differenceCents, isExplained } = reconciliationOf(
    view,
    ticked,
    filter.statementBalance,
  )
  async function reconcile() {
    const request = {
      account: asked.statementAccount,
      statementDate: endOf(asked.statementDate),
      statementBalance: statementBalance ?? 0,
      lineIds: [...ticked],
    }
    if (!(await change(() => ipcClient.accounting.reconcileBank(request)))) return
    // after a lost answer too, so that the same can't be sent again unseen
    setTicks({ view, ids: NONE })
    setFilter({ statementBalance: '' })
  }
  return (
    <div className="flex min-h-0 grow flex-col">
      <div className="flex flex-wrap items-start gap-x-6 gap-y-3 border-b px-4 py-3">
        <Figure label={accounting.bookBalance} cents={view.bookBalanceCents} />
        <Figure label={accounting.clearedBalance} cents={view.clearedBalanceCents} />
        <Figure label={accounting.selected} cents={selectedCents} />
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
        <Figure label={accounting.difference} cents={differenceCents} isBad={!isExplained} />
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
  readonly cents: number
  readonly isBad?: boolean
}

function Figure({ label, cents, isBad }: FigureProps) {
  const t = useT()
  return (
    <dl>
      <dt className="mb-1.5 text-small leading-5.5 text-quiet">{t(label)}</dt>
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

interface OpenItemsProps {
  readonly items: readonly ReconciliationItem[]
  readonly ticked: ReadonlySet<string>
  readonly setTicked: (ticked: ReadonlySet<string>) => void
}

const ROW_HEIGHT = 38

/** There can be 60,000 of them, so only the rows in view are rendered. */
function OpenItems({ items, ticked, setTicked }: OpenItemsProps) {
  const t = useT()
  const rows = useMemo(() => items.map(item => ({ id: item.lineId, ...item })), [items])
  const columns = useMemo(() => {
    const tick = (id: string, isTicked: boolean) => {
      const ids = new Set(ticked)
      if (isTicked) ids.add(id)
      else ids.delete(id)
      setTicked(ids)
    }
    return itemColumns(t, ticked, tick)
  }, [t, ticked, setTicked])
  if (items.length === 0) return <EmptyState title={t(accounting.noRows)} />
  return <RecordTable rowHeight={ROW_HEIGHT} rows={rows} columns={columns} />
}

const itemColumns = (
  t: Translate,
  ticked: ReadonlySet<string>,
  tick: (id: string, isTicked: boolean) => void,
): Column<ReconciliationItem>[] => [
  {
    title: t(accounting.selected),
    isTitleHidden: true,
    width: 40,
    cell: ({ lineId, entryNumber }) => (
      // its label covers the row
      <Checkbox
        className="after:absolute after:inset-0"
        checked={ticked.has(lineId)}
        onCheckedChange={isTicked => tick(lineId, isTicked)}
      >
        <span className="sr-only">#{entryNumber}</span>
      </Checkbox>
    ),
  },
  { title: t(accounting.date), kind: 'date', width: 100, cell: ({ date }) => formatDate(date) },
  {
    title: t(accounting.description_),
    cell: ({ entryNumber, description }) => `#${entryNumber} ${description}`,
  },
  {
    title: t(accounting.balance),
    kind: 'money',
    width: 140,
    cell: ({ amountCents }) => moneyOf(amountCents),
  },
]

function History({ history }: Pick<ReconciliationView, 'history'>) {
  const t = useT()
  return (
    <section className="w-64 shrink-0 overflow-y-auto border-s px-4 py-2.5">
      <h3 className="mb-2 text-small font-medium text-quiet">{t(accounting.history)}</h3>
      <ul className="space-y-1.5 tabular-nums">
        {history.map(({ id, statementDate, statementBalanceCents }) => (
          <li key={id} className="flex justify-between gap-3">
            <span className="text-quiet">{formatDate(statementDate)}</span>
            <bdi className="font-medium">{moneyOf(statementBalanceCents)}</bdi>
          </li>
        ))}
      </ul>
    </section>
  )
}
