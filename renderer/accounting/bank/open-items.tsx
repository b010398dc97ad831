/*
 * Lists the open ledger lines with a checkbox for each and one for all of them in the heading. It
 * keeps no ticks itself: the set comes in as `ticked`, and a changed copy goes out through
 * `setTicked`. Lines are known by `lineId` throughout, so the caller can match the set against the
 * same items.
 */
import { type ReactNode, useMemo } from 'react'
import type { ReconciliationItem } from '#contract/accounting-results.ts'
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { formatDate } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { accounting } from '../accounting-labels.ts'
import { entryText, type Translate } from '../names.ts'
import { moneyOf } from '../riyals.ts'

interface OpenItemsProps {
  readonly items: readonly ReconciliationItem[]
  readonly ticked: ReadonlySet<string>
  readonly setTicked: (ticked: ReadonlySet<string>) => void
}

/**
 * The one height given for all rows; cells have to fit into it.
 */
const ROW_HEIGHT = 38

/** There can be 60,000 of them, so only the rows in view are rendered. */
export function OpenItems({ items, ticked, setTicked }: OpenItemsProps) {
  const t = useT()
  // Built again only when the items change, so ticking a box does not copy a long list.
  const rows = useMemo(() => items.map(item => ({ id: item.lineId, ...item })), [items])
  const columns = useMemo(() => {
    const tick = (id: string, isTicked: boolean) => {
      // The set is copied because it is the caller's state: React would not notice a change made
      // inside the same set.
      const ids = new Set(ticked)
      if (isTicked) ids.add(id)
      else ids.delete(id)
      setTicked(ids)
    }
    // Checked when the counts agree, which relies on `ticked` holding only ids of these items.
    // With 2 of 3 ticked it is unchecked, and a click ticks all 3.
    const tickAll = (
      <Checkbox
        checked={ticked.size === items.length}
        onCheckedChange={isTicked => setTicked(new Set(isTicked ? items.map(({ lineId }) => lineId) : []))}
      >
        <span className="sr-only">{t(accounting.selectAll)}</span>
      </Checkbox>
    )
    return itemColumns(t, ticked, tick, tickAll)
  }, [t, items, ticked, setTicked])
  // It stands after the hooks, so that they run for an empty list too.
  if (items.length === 0) return <EmptyState title={t(accounting.noRows)} />
  return <RecordTable rowHeight={ROW_HEIGHT} rows={rows} columns={columns} />
}

const itemColumns = (
  t: Translate,
  ticked: ReadonlySet<string>,
  tick: (id: string, isTicked: boolean) => void,
  tickAll: ReactNode,
): Column<ReconciliationItem>[] => [
  {
    title: t(accounting.selected),
    heading: tickAll,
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
  { title: t(common.date), kind: 'date', width: 100, cell: ({ date }) => formatDate(date) },
  {
    title: t(accounting.description_),
    cell: item => `#${item.entryNumber} ${entryText(item, t)}`,
  },
  {
    title: t(common.balance),
    kind: 'money',
    width: 140,
    cell: ({ amountCents }) => moneyOf(amountCents),
  },
]
