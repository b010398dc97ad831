/*
 * Renders the dialogs of the accounting page and opens the one that the current task calls for.
 * The task is a union told apart by `kind`, so at most one dialog is open, and none without a
 * task. Closing and saving are reported to the caller, which has to clear the task.
 */
import type { ReactNode } from 'react'
import type { AccountSummary, CostCenterSummary } from '#contract/accounting-results.ts'
import type { Filter, Task } from './books.ts'
import { AccountDialog } from './dialogs/account-dialog.tsx'
import { AssetDialog } from './dialogs/asset-dialog.tsx'
import { BudgetDialog } from './dialogs/budget-dialog.tsx'
import { CenterDialog } from './dialogs/center-dialog.tsx'
import { DisposeDialog } from './dialogs/dispose-dialog.tsx'
import { ManualEntryDialog } from './dialogs/manual-entry-dialog.tsx'
import { ReverseDialog } from './journal/reverse-dialog.tsx'

interface BookDialogsProps {
  readonly task: Task | undefined
  readonly startedAt: string | null
  readonly filter: Filter
  readonly accounts: readonly AccountSummary[]
  readonly centers: readonly CostCenterSummary[]
  readonly onClose: () => void
  readonly onSaved: () => void
  /** For what the page may not list, such as an entry of another period. */
  readonly showSaved: (what: ReactNode) => void
}

/** All dialogs of the page. They stay mounted, so that closing one loses nothing of what was typed. */
export function BookDialogs(props: BookDialogsProps) {
  const { task, startedAt, filter, accounts, centers, onClose, onSaved, showSaved } = props
  // Undefined without a task, which makes each comparison below false.
  const kind = task?.kind
  const after = { onClose, onSaved }
  // Most dialogs open by a flag. Those for disposing and reversing get the asset or entry instead,
  // and undefined stands for closed; the check on `kind` is repeated there because it narrows the
  // type. The budget year is text in the filter and is turned into a number, "2030" into 2030.
  return (
    <>
      <ManualEntryDialog
        open={kind === 'entry'}
        accounts={accounts}
        centers={centers}
        showSaved={showSaved}
        {...after}
      />
      <AccountDialog open={kind === 'account'} accounts={accounts} {...after} />
      <CenterDialog open={kind === 'center'} showSaved={showSaved} {...after} />
      <BudgetDialog
        open={kind === 'budget'}
        year={Number(filter.budgetYear)}
        month={filter.budgetMonth}
        accounts={accounts}
        {...after}
      />
      <AssetDialog open={kind === 'asset'} startedAt={startedAt} {...after} />
      <DisposeDialog asset={task?.kind === 'dispose' ? task.asset : undefined} {...after} />
      <ReverseDialog
        entry={task?.kind === 'reverse' ? task.entry : undefined}
        onClose={onClose}
        onReversed={onSaved}
      />
    </>
  )
}
