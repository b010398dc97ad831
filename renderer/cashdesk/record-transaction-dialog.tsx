/*
 * Collects a cash transaction as text and offers it for sending once transactionRequest can build
 * a request from it. Each field writes its change through edit into one form object, and the
 * request is derived from that object on every render. The kind decides what else is shown: an
 * expense adds the VAT fields, an adjustment a signed amount. The callbacks in the props do the
 * sending, the reloading and the closing.
 */
import { useState } from 'react'
import { cashTransactionKindSchema } from '#contract/cash.ts'
import { typedAmount } from '#renderer/ui/amount-limit.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { Field } from '#renderer/ui/field.tsx'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { AmountField, NotesField, NumberField, TextField } from '#renderer/ui/form-fields.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { cash, expenseVat } from './cash-labels.ts'
import {
  BLANK_TRANSACTION,
  isPercent,
  type TransactionForm,
  type TransactionRequest,
  transactionRequest,
} from './transaction-form.ts'
import type { DeskDialogEnds } from './use-desk-dialog.ts'

interface RecordTransactionDialogProps extends DeskDialogEnds {
  readonly open: boolean
  readonly mayAdjust: boolean
  readonly about: string
  readonly send: (transaction: TransactionRequest, key: string) => Promise<unknown>
}

/** The kind and the VAT fields stay as they were for the next transaction of the session. */
export function RecordTransactionDialog(props: RecordTransactionDialogProps) {
  const { open, mayAdjust, about, send, onSent, onClose, closeAndReload } = props
  const t = useT()
  const [form, setForm] = useState(BLANK_TRANSACTION)
  // Placed below the hooks so that they run on each render; the form state survives while the
  // dialog is closed.
  if (!open) return null
  // Merges into the form of the current render. Fields that change together must go into one call,
  // because a second call in the same event would start from the old form and undo the first.
  const edit = (change: Partial<TransactionForm>) => setForm({ ...form, ...change })
  const clear = () => edit({ amount: '', reference: '', notes: '' })
  // Undefined blocks the submit button, and the check in send narrows the type for the same case.
  const request = transactionRequest(form)
  // Without mayAdjust the list lacks the adjustment; the other kinds are offered either way.
  const kinds = cashTransactionKindSchema.options.filter(kind => mayAdjust || kind !== 'adjustment')
  // Only an adjustment may be negative: "-3.25" makes a request here, but none as a withdrawal.
  const isAdjustment = form.kind === 'adjustment'
  return (
    <FormDialog
      title={t(cash.recordTransaction)}
      submitLabel={t(cash.saveTransaction)}
      canSubmit={request !== undefined}
      about={about}
      send={async key => request && send(request, key)}
      onSent={async () => {
        // The amount stays in view until the page has reloaded and the dialog has closed; if that
        // fails, nothing is cleared.
        await onSent()
        clear()
      }}
      onClose={onClose}
      closeAndReload={() => {
        clear()
        closeAndReload()
      }}
    >
      <div className="grid grid-cols-2 gap-4">
        <Field label={t(common.kind)}>
          {control => (
            <Select
              {...control}
              options={kinds.map(kind => ({ value: kind, text: t(cash[kind]) }))}
              value={form.kind}
              onValueChange={kind => edit({ kind })}
            />
          )}
        </Field>
        <AmountField
          label={t(isAdjustment ? cash.adjustmentAmount : common.amount)}
          isSigned={isAdjustment}
          value={form.amount}
          onValueChange={amount => edit({ amount })}
        />
      </div>
      {form.kind === 'expense' && <ExpenseVatFields form={form} edit={edit} />}
      <div className="grid grid-cols-2 gap-4">
        <TextField
          isCode
          label={t(common.reference)}
          maxLength={120}
          value={form.reference}
          onValueChange={reference => edit({ reference })}
        />
        <NotesField value={form.notes} onValueChange={notes => edit({ notes })} />
      </div>
    </FormDialog>
  )
}

/**
 * Sets the order of the options. The literal types let each value serve both as a label key and as
 * the form's recovery.
 */
const RECOVERIES = ['undecided', 'full', 'none', 'partial'] as const

interface ExpenseVatFieldsProps {
  readonly form: TransactionForm
  readonly edit: (change: Partial<TransactionForm>) => void
}

/**
 * Picking a recovery also puts the percentage back to "50": after "120" under partial, a switch to
 * full and back to partial starts from a valid value.
 */
function ExpenseVatFields({ form, edit }: ExpenseVatFieldsProps) {
  const t = useT()
  return (
    <div className="flex flex-col gap-3 rounded-medium bg-sunken p-3">
      <AmountField
        label={t(expenseVat.tax)}
        hint={typedAmount(form.tax) === 0 ? t(expenseVat.noTax) : undefined}
        value={form.tax}
        onValueChange={tax => edit({ tax })}
      />
      <div className="flex gap-4 *:first:grow *:not-first:w-40">
        <Field label={t(expenseVat.recovery)}>
          {control => (
            <Select
              {...control}
              options={RECOVERIES.map(value => ({ value, text: t(expenseVat[value]) }))}
              value={form.recovery}
              onValueChange={recovery => edit({ recovery, percent: BLANK_TRANSACTION.percent })}
            />
          )}
        </Field>
        {form.recovery === 'partial' && (
          <NumberField
            label={t(expenseVat.percent)}
            error={isPercent(form.percent) ? undefined : t(expenseVat.percentOutOfRange)}
            value={form.percent}
            onValueChange={percent => edit({ percent })}
          />
        )}
      </div>
    </div>
  )
}
