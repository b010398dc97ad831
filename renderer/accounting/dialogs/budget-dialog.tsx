/*
 * Loads the budget of a year or a month, lets its amounts be edited and sends the full list back.
 * Typed texts lie over the loaded amounts instead of being copied from them: a row shows its typed
 * text if it has one and the stored amount otherwise. The check before saving and the lines to
 * send are both derived from these rows. The form is mounted only while the dialog is open, so
 * closing it drops unsaved edits.
 */
import { useId, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { fromCents } from '#common/decimal.ts'
import type { AccountSummary } from '#contract/accounting-results.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { typedAmount } from '#renderer/ui/amount-limit.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { enterGoesOn, FIELDS } from '#renderer/ui/field-focus.ts'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { accounting } from '../accounting-labels.ts'
import { codeAndName } from '../names.ts'
import { AmountInput } from './amount-input.tsx'

interface BudgetDialogProps {
  readonly open: boolean
  readonly year: number
  /** 0: the whole year. */
  readonly month: number
  readonly accounts: readonly AccountSummary[]
  readonly onClose: () => void
  readonly onSaved: () => void
}

/** Edits what each account may spend or earn in a year or a month. */
export const BudgetDialog = ({ open, ...form }: BudgetDialogProps) =>
  open && <BudgetForm key={`${form.year}-${form.month}`} {...form} />

/** Saving replaces the whole budget of the period, so nothing is saved until that budget has been loaded. */
function BudgetForm({ year, month, accounts, onClose, onSaved }: Omit<BudgetDialogProps, 'open'>) {
  const t = useT()
  const budget = useRequest(() => ipcClient.accounting.budget({ year, month }), [year, month])
  // Holds entries by account id, only for the rows edited here. The form's key consists of year
  // and month, so another period mounts a new form and does not inherit these texts.
  const [typed, setTyped] = useState<Readonly<Record<string, string>>>({})
  // Only postable revenue and expense accounts get a row, and only rows can become lines of the
  // request.
  const rows = accounts
    .filter(({ isPostable, type }) => isPostable && (type === 'revenue' || type === 'expense'))
    .map(account => {
      // Undefined while the budget is loading and for an account that has no amount in it; the
      // text is then empty.
      const stored = budget.value?.find(({ accountId }) => accountId === account.id)
      // `??` and not `||`: a field the user has cleared holds an empty string, which must not fall
      // back to the stored amount. Stored amounts are in cents, so 150000 appears as 1500.
      const text = typed[account.id] ?? (stored ? String(fromCents(stored.amountCents)) : '')
      return { account, text, amount: typedAmount(text) }
    })
  // An amount of 0 gives no line. As the list replaces the whole budget, typing 0 over a stored
  // 1500 takes that account out of it. An undefined amount is dropped here too, but `canSubmit` is
  // false while a row has one.
  const lines = rows.flatMap(({ account, amount }) => (amount ? [{ accountId: account.id, amount }] : []))
  return (
    <FormDialog
      title={`${t(accounting.editBudget)} — ${year}${month ? ` / ${month}` : ''}`}
      submitLabel={t(common.save)}
      canSubmit={budget.value !== undefined && rows.every(({ amount }) => amount !== undefined)}
      send={() => ipcClient.accounting.setBudget({ year, month, lines })}
      onSent={onSaved}
      onClose={onClose}
    >
      {budget.error && <Alert>{budget.error}</Alert>}
      <Loaded request={budget} label={t(common.loading)} className="min-h-40">
        {() => (
          <ul onKeyDown={enterGoesOn(FIELDS)} className="flex flex-col gap-2 pt-1">
            {rows.map(({ account, text }, index) => (
              <BudgetRow
                key={account.id}
                account={account}
                isFirst={index === 0}
                text={text}
                onValueChange={text => setTyped(typed => ({ ...typed, [account.id]: text }))}
              />
            ))}
          </ul>
        )}
      </Loaded>
    </FormDialog>
  )
}

interface BudgetRowProps {
  readonly account: AccountSummary
  /**
   * Focus can go to one field only when the rows are mounted, and the first one gets it.
   */
  readonly isFirst: boolean
  readonly text: string
  readonly onValueChange: (text: string) => void
}

function BudgetRow({ account, isFirst, text, onValueChange }: BudgetRowProps) {
  // Ties the label to its input; each row needs an id of its own, or a click on a label would
  // reach another row's field.
  const id = useId()
  const t = useT()
  return (
    <li className="flex items-center gap-4 *:last:w-36">
      <label htmlFor={id} className="min-w-0 grow wrap-anywhere">
        {codeAndName(account, t)}
      </label>
      <AmountInput id={id} autoFocus={isFirst} value={text} onValueChange={onValueChange} />
    </li>
  )
}
