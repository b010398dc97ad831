/*
 * Lets the user type an extra amount for each product of a sale, with a reason and a way of
 * payment, and sends them as a debit note. Only what the user enters is kept as state; the rows,
 * the lines to send, the total and whether the note can be sent are worked out from it by
 * `debitNoteDraft` on each render, so they cannot drift apart. `FormDialog` gets the sending
 * function and calls back to the parent.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { formatMoney } from '#common/format-money.ts'
import type { PaymentMethod, SafeSaleSummary } from '#contract/sale-record.ts'
import { ProductName } from '#renderer/catalog/product-name.tsx'
import { Alert } from '#renderer/ui/alert.tsx'
import { amountOutOfRange } from '#renderer/ui/amount-limit.ts'
import { Field } from '#renderer/ui/field.tsx'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { useT } from '#renderer/ui/language.ts'
import { LocaleTextInput } from '#renderer/ui/locale-text-input.tsx'
import { MoneyInput } from '#renderer/ui/money-input.tsx'
import { Select } from '#renderer/ui/select.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { type DebitNoteRow, debitNoteDraft } from './debit-note-draft.ts'
import { debitNote } from './debit-note-labels.ts'

interface DebitNoteDialogProps {
  readonly sale: SafeSaleSummary
  readonly onClose: () => void
  readonly closeAndReload: () => void
  readonly onIssued: (note: SafeSaleSummary) => void
}

/** Raises the amount due on an issued invoice. Mounted only while open, so it starts empty for each sale. */
export function DebitNoteDialog({ sale, onClose, closeAndReload, onIssued }: DebitNoteDialogProps) {
  const t = useT()
  // The text of each amount by product id. Text is kept rather than numbers so that a half-typed
  // amount stays as the user left it; a product without an entry counts as empty. Each change is
  // merged into the latest state, so the other amounts are kept.
  const [typed, setTyped] = useState<Readonly<Record<string, string>>>({})
  const [reason, setReason] = useState('')
  const [paymentMethod, setPaymentMethod] = useState<PaymentMethod>('cash')
  // Asked for once per mount. Until the answer comes `shifts` is undefined and the cash warning
  // stays hidden, since only a `currentShift` of null brings it up.
  const { value: shifts } = useRequest(() => ipcClient.shifts.current(), [])
  const { rows, lines, total, isSendable } = debitNoteDraft(sale.lines, typed)
  // The reason is trimmed before the check in `canSubmit`, so one made of spaces alone cannot be
  // sent.
  const note = { originalSaleId: sale.id, lines, reason: reason.trim(), paymentMethod }
  // An amount on account needs a customer who owes it, so a sale without one offers cash and card
  // only.
  const methods: readonly PaymentMethod[] = sale.customer ? ['cash', 'card', 'credit'] : ['cash', 'card']
  return (
    <FormDialog
      size="large"
      title={`${t(debitNote.title)} ${sale.invoiceNumber ?? '—'}`}
      description={t(debitNote.explanation)}
      submitLabel={t(debitNote.issue)}
      busyLabel="…"
      canSubmit={isSendable && note.reason !== ''}
      about={`debit note ${sale.id}`}
      send={key => ipcClient.sales.createDebitNote(note, key)}
      onSent={onIssued}
      onClose={onClose}
      closeAndReload={closeAndReload}
    >
      <div className="max-h-[max(9rem,100dvh-28rem)] divide-y overflow-y-auto rounded-medium border">
        {rows.map(row => (
          <ProductAmount
            key={row.productId}
            row={row}
            onValueChange={text => setTyped(typed => ({ ...typed, [row.productId]: text }))}
          />
        ))}
      </div>
      <div className="grid gap-4 sm:grid-cols-[1fr_15rem]">
        <Field label={t(debitNote.reason)} isRequired>
          {control => (
            <LocaleTextInput
              {...control}
              maxLength={240}
              placeholder={t(debitNote.reasonPlaceholder)}
              value={reason}
              onChange={event => setReason(event.target.value)}
            />
          )}
        </Field>
        <Field label={t(debitNote.collect)}>
          {control => (
            <Select
              {...control}
              options={methods.map(value => ({ value, text: t(debitNote[value]) }))}
              value={paymentMethod}
              onValueChange={setPaymentMethod}
            />
          )}
        </Field>
      </div>
      <p className="flex items-center justify-between gap-4 rounded-medium bg-sunken px-4 py-2.5">
        {t(debitNote.total)}
        <output className="text-large font-semibold tabular-nums">{formatMoney(total)}</output>
      </p>
      {paymentMethod === 'cash' && shifts?.currentShift === null && (
        <Alert tone="warn">{t(debitNote.cashInNoShift)}</Alert>
      )}
    </FormDialog>
  )
}

interface ProductAmountProps {
  readonly row: DebitNoteRow
  readonly onValueChange: (text: string) => void
}

/**
 * One product with what it was charged and the field for the extra amount. It holds no state: each
 * change goes up to the dialog, and the draft worked out from it comes back as a new `row` with
 * the text and the range check.
 */
function ProductAmount({
  row: { name, nameAr, charged, text, isInRange },
  onValueChange,
}: ProductAmountProps) {
  const t = useT()
  return (
    <Field
      className="grid grid-cols-[1fr_9rem] items-center gap-x-4 px-4 py-2 [&>label]:mb-0 [&>p]:col-span-full [&>p]:text-end"
      label={
        <>
          <ProductName className="wrap-anywhere" name={name} nameAr={nameAr} />{' '}
          <span className="font-normal text-quiet tabular-nums">({formatMoney(charged)})</span>
        </>
      }
      error={isInRange ? undefined : t(amountOutOfRange)}
    >
      {control => <MoneyInput {...control} placeholder="0.00" value={text} onValueChange={onValueChange} />}
    </Field>
  )
}
