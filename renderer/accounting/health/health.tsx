/*
 * Defines the health view by giving `view` a loader, the controls, the content and the export. One
 * answer feeds both the content and the exported table, so they show the same figures. Actions go
 * out through `books`, and its canManage decides which of them appear.
 */
import { RefreshCcwDot } from 'lucide-react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type {
  AccountingStatus,
  IntegrityReport,
  MonthCloseSummary,
  PostingFailureSummary,
} from '#contract/accounting-results.ts'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { ScrollArea } from '#renderer/ui/scroll-area.tsx'
import { accounting } from '../accounting-labels.ts'
import { type ContentProps, type ControlsProps, view } from '../view.tsx'
import { DefaultCenter } from './default-center.tsx'
import { healthExport } from './health-export.ts'
import { IntegrityCheck } from './integrity-check.tsx'
import { MonthClose } from './month-close.tsx'
import { PostingFailures } from './posting-failures.tsx'
import { YearClose } from './year-close.tsx'

/**
 * What one loading yields; healthExport takes the same shape, so a field changed here affects the
 * export as well as the screen.
 */
export interface HealthAnswer {
  readonly status: AccountingStatus
  readonly integrity: IntegrityReport
  readonly failures: readonly PostingFailureSummary[]
  readonly monthCloses: readonly MonthCloseSummary[]
}

/** Whether the books agree with the shop's records, and the closing of months and years. */
export const health = view<HealthAnswer>({
  async ask() {
    // the check posts what is waiting, and the others then show what came of it
    const integrity = await ipcClient.accounting.integrity()
    // These three do not depend on each other and run at the same time. If one of them fails, the
    // whole loading fails and no partial answer is returned.
    const [status, failures, monthCloses] = await Promise.all([
      ipcClient.accounting.status(),
      ipcClient.accounting.failures(),
      ipcClient.accounting.monthCloses(),
    ])
    return { status, integrity, failures, monthCloses }
  },
  Controls: HealthControls,
  Content: HealthContent,
  table: healthExport,
})

/**
 * Both controls and content are function declarations because `view` receives them above, while
 * the module loads. As consts they would not be set yet, and loading would throw.
 */
function HealthControls({ books }: ControlsProps) {
  const t = useT()
  // Without the right to manage there is no reconcile button. With it, the button is disabled
  // while any change of the books runs, so a second click cannot start another reconciliation.
  if (!books.canManage) return null
  return (
    <Button disabled={books.isChanging} onClick={() => books.change(() => ipcClient.accounting.reconcile())}>
      <RefreshCcwDot className={books.isChanging ? 'animate-spin' : ''} />
      {t(accounting.reconcile)}
    </Button>
  )
}

/**
 * MonthClose is shown to everyone because it also holds the closing date and history, and it hides
 * its own controls. The year closing and the default center consist of controls, so they are left
 * out whole for those who cannot manage.
 */
function HealthContent({ answer, books }: ContentProps<HealthAnswer>) {
  return (
    <div className="flex min-h-0 grow">
      <ScrollArea className="min-w-0 grow overflow-y-auto">
        <IntegrityCheck integrity={answer.integrity} />
        <PostingFailures failures={answer.failures} />
      </ScrollArea>
      <div className="w-80 shrink-0 divide-y overflow-y-auto border-s *:flex *:flex-col *:gap-3 *:p-4 lg:w-96">
        <MonthClose status={answer.status} closes={answer.monthCloses} books={books} />
        {books.canManage && <YearClose status={answer.status} books={books} />}
        {books.canManage && <DefaultCenter status={answer.status} books={books} />}
      </div>
    </div>
  )
}
