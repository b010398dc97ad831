/*
 * Lets a user go through the lines of a stocktake and count them, with search, scans and a button
 * to the next open line. The counts themselves live in the shared count sheet; this component only
 * decides which rows are shown and which field has the focus. Every jump goes by a row's index in
 * the list that is drawn at that moment. A jump to any line therefore clears the search first and
 * waits until the full list is rendered.
 */
import { ArrowDownToLine } from 'lucide-react'
import { useCallback, useMemo, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useStore } from 'zustand'
import { searchLines, searchTerm } from '#common/search-text.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { focusField } from '#renderer/ui/field-focus.ts'
import { fill, useT } from '#renderer/ui/language.ts'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { SearchField } from '#renderer/ui/search-field.tsx'
import { usePoll } from '#renderer/ui/use-poll.ts'
import type { RowFinder } from '#renderer/ui/virtualized-table.tsx'
import { inventory } from '../inventory-labels.ts'
import { CountField, CountState, ExpectedQuantity } from './count-field.tsx'
import { type CountLine, isCounted } from './count-sheet.ts'
import { refreshStockNow } from './stock-now.ts'
import { counting } from './stocktake-labels.ts'
import { useCountScans } from './use-count-scans.ts'
import { countSheet } from './use-stocktakes.ts'

const ROW_HEIGHT = 42
const STOCK_EVERY_MS = 2000

interface CountTableProps {
  readonly lines: readonly CountLine[]
  readonly mayCount: boolean
  /** While the stocktake is being closed. */
  readonly isLocked: boolean
}

/** The lines of a stocktake with their count fields, and the ways to find one among 10,000. */
export function CountTable({ lines, mayCount, isLocked }: CountTableProps) {
  const t = useT()
  const [search, setSearch] = useState('')
  // Feeds the expected quantities, which go on changing for uncounted lines while the tills sell.
  usePoll(refreshStockNow, STOCK_EVERY_MS)
  const shown = useLinesMatching(lines, search)
  const rows = useRef<RowFinder>(null)
  const searchArea = useRef<HTMLElement>(null)
  // Only some of the rows are drawn, so the row is revealed before its input can be looked up.
  // Without a table nothing happens.
  const focusRow = useCallback(
    (index: number) => rows.current?.reveal(index)?.querySelector('input')?.focus(),
    [],
  )

  const columns = useMemo((): Column<CountLine>[] => {
    // Goes through the rows that are shown, so a search narrows the way of Enter and Tab too. One
    // step back from the first row gives index −1, where there is no line, and the answer is
    // false.
    function step(from: CountLine, by: number): boolean {
      const index = shown.indexOf(from) + by
      if (shown[index]) focusRow(index)
      return shown[index] !== undefined
    }
    return [
      { title: t(common.sku), kind: 'code', width: '20%', cell: line => line.productSku },
      { title: t(common.product), cell: line => line.productName },
      {
        title: t(inventory.expected),
        kind: 'quantity',
        width: 90,
        cell: line => <ExpectedQuantity line={line} />,
      },
      {
        title: t(inventory.counted),
        width: 130,
        // Who may not count sees the count the line was loaded with, or a dash.
        cell: line =>
          mayCount ? <CountField line={line} isLocked={isLocked} onStep={step} /> : (line.countedQty ?? '—'),
      },
      { title: t(common.status), kind: 'status', width: 130, cell: line => <CountState line={line} /> },
    ]
  }, [t, shown, mayCount, isLocked, focusRow])

  function goTo(index: number) {
    // The index counts in all lines, while a search may show only three of them. Rendering at once
    // gives the full table to focusRow, which would otherwise look into the old one.
    flushSync(() => setSearch(''))
    focusRow(index)
  }
  function goToUncounted() {
    const counts = countSheet.store.getState()
    // Failed counts come first, even when an uncounted line stands above them.
    const failed = lines.findIndex(line => counts.get(line.id)?.state === 'failed')
    // Finds a line whenever the button can be pressed, as it is disabled once all are counted.
    goTo(failed >= 0 ? failed : lines.findIndex(line => !isCounted(line, counts.get(line.id))))
  }
  const goToSearch = () => focusField(searchArea.current?.querySelector('input'))
  // The field is focused after the new text is rendered, so that this text is what gets selected.
  function show(text: string) {
    flushSync(() => setSearch(text))
    goToSearch() // selected, so that typing replaces it
  }
  const scanError = useCountScans({
    enabled: !isLocked,
    lines,
    leaveCount: goToSearch,
    // A found line gets the focus in its count field. Who may not count has no such field, so the
    // list is narrowed to the SKU instead.
    onFound: line => (mayCount ? goTo(lines.indexOf(line)) : show(line.productSku)),
    onMissed: show,
  })
  return (
    <div className="flex min-h-0 grow flex-col">
      <search ref={searchArea} className="flex items-center gap-2.5 border-b px-2.5 py-2">
        <Progress lines={lines} onGoOn={mayCount ? goToUncounted : undefined} />
        <SearchField label={t(inventory.searchSkuName)} value={search} onValueChange={setSearch} />
      </search>
      {scanError && <Alert>{scanError}</Alert>}
      {shown.length > 0 ? (
        <RecordTable key={search} finder={rows} columns={columns} rows={shown} rowHeight={ROW_HEIGHT} />
      ) : (
        <EmptyState title={t(inventory.noStock)} isNarrowed={lines.length > 0} />
      )}
    </div>
  )
}

/** The lines of which a name or the SKU contains the text. */
function useLinesMatching(lines: readonly CountLine[], search: string): readonly CountLine[] {
  const term = searchTerm(search)
  // Stays true from the first key to the last, so the texts are made once for a whole search, and
  // not at all without one.
  const isSearch = term !== ''
  // 10,000 texts take too long to be made anew at each key
  const texts = useMemo(() => (isSearch ? lines.map(textOf) : []), [lines, isSearch])
  // An empty search returns the very same array, so the columns aren't rebuilt for it.
  return useMemo(
    () => (term === '' ? lines : lines.filter((_, index) => texts[index]?.includes(term))),
    [lines, texts, term],
  )
}

/**
 * The line break keeps a word from matching across two fields, such as the end of a SKU and the
 * start of a name.
 */
const textOf = ({ productSku, productName, productNameAr }: CountLine): string =>
  searchLines(productSku, productName, productNameAr).join('\n')

interface ProgressProps extends Pick<CountTableProps, 'lines'> {
  readonly onGoOn: (() => void) | undefined
}

function Progress({ lines, onGoOn }: ProgressProps) {
  const t = useT()
  // Gives a number, so typing renders this anew only when the number of counted lines changes.
  const counted = useStore(
    countSheet.store,
    counts => lines.filter(line => isCounted(line, counts.get(line.id))).length,
  )
  return (
    <>
      <p className="whitespace-nowrap text-quiet tabular-nums">
        {fill(t(counting.progress), { count: counted, total: lines.length })}
      </p>
      {onGoOn && (
        <Button size="small" disabled={counted === lines.length} onClick={onGoOn}>
          <ArrowDownToLine />
          {t(counting.nextUncounted)}
        </Button>
      )}
    </>
  )
}
