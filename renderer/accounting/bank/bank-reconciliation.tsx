/*
 * Defines the bank view of the books, in which ledger lines are matched with a statement. The
 * controls write the account and the day into the shared filter, `ask` reads them from there, and
 * the answer goes to the reconciliation panel. Without a day nothing is asked, and the answer is
 * undefined.
 */
import { CalendarDays } from 'lucide-react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { ReconciliationView } from '#contract/accounting-results.ts'
import { formMessages } from '#contract/messages/form-messages.ts'
import { DateField } from '#renderer/ui/date-field.tsx'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { accounting } from '../accounting-labels.ts'
import { endOf } from '../period.ts'
import { type ContentProps, type ControlsProps, view } from '../view.tsx'
import { reconciliationExport } from './reconciliation-export.ts'
import { ReconciliationPanel } from './reconciliation-panel.tsx'

/** Ticks off what the bank's statement shows as well. */
export const bankReconciliation = view<ReconciliationView | undefined>({
  // The day is sent as `endOf` gives it, the same conversion the panel uses when it posts. The
  // typed statement balance is not part of the question; it matters only in the panel.
  ask: ({ statementAccount: account, statementDate }) =>
    statementDate
      ? ipcClient.accounting.reconciliationView({ account, statementDate: endOf(statementDate) })
      : undefined,
  Controls: BankControls,
  Content: BankContent,
  table: reconciliationExport,
})

/**
 * Each control hands `setFilter` just the field it changes.
 */
function BankControls({ books: { filter, setFilter } }: ControlsProps) {
  const t = useT()
  return (
    <>
      <Select
        aria-label={t(accounting.account)}
        options={[
          { value: 'bank', text: t(accounting.accountBank) },
          { value: 'card_clearing', text: t(accounting.accountCard) },
        ]}
        value={filter.statementAccount}
        onValueChange={statementAccount => setFilter({ statementAccount })}
      />
      <DateField
        label={t(accounting.statementDate)}
        value={filter.statementDate}
        onValueChange={statementDate => setFilter({ statementDate })}
      />
    </>
  )
}

function BankContent({ answer, ...props }: ContentProps<ReconciliationView | undefined>) {
  const t = useT()
  // No answer means that no day has been chosen, so the empty state asks for one. Past this line
  // the panel can rely on a loaded view.
  if (!answer) return <EmptyState icon={<CalendarDays />} title={t(formMessages.dayMissing)} />
  return <ReconciliationPanel answer={answer} {...props} />
}
