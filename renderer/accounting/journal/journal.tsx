/*
 * Defines the journal view: what to ask for, which controls and content to show, and how to make
 * the export table. The screen asks for one page at a time, while the export reads the whole
 * period anew through readEntries and hands the result to journalExport. Both take their bounds
 * from rangeOf, so they cover the same days for the same filter.
 */
import { Plus } from 'lucide-react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { JournalPage } from '#contract/accounting-results.ts'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { accounting } from '../accounting-labels.ts'
import { rangeOf } from '../period.ts'
import { PeriodFilter } from '../period-filter.tsx'
import { type ControlsProps, view } from '../view.tsx'
import { JournalEntries } from './journal-entries.tsx'
import { journalExport, readEntries } from './journal-export.ts'

/**
 * For the screen only; the export reads in pages of its own size.
 */
const PAGE_SIZE = 50

/** The entries of the period, the latest first. */
export const journal = view<JournalPage>({
  ask: filter =>
    ipcClient.accounting.journal({ ...rangeOf(filter), page: filter.journalPage, pageSize: PAGE_SIZE }),
  Controls: JournalControls,
  Content: JournalEntries,
  // The answer on the screen is ignored, as it holds a single page.
  table: async (_, asked, t) => {
    // Worked out once, so that each page is asked for with the same bounds.
    const range = rangeOf(asked)
    const entries = await readEntries(paging => ipcClient.accounting.journal({ ...range, ...paging }))
    return journalExport(entries, asked, t)
  },
  // The answer itself carries the paging facts, such as the total and the page size.
  paging: answer => answer,
})

/**
 * Someone who may not post still gets the period filter, only without the button.
 */
function JournalControls({ books }: ControlsProps) {
  const t = useT()
  return (
    <>
      <PeriodFilter books={books} />
      {books.canPost && (
        <Button look="primary" onClick={() => books.open({ kind: 'entry' })}>
          <Plus />
          {t(accounting.newEntry)}
        </Button>
      )}
    </>
  )
}
