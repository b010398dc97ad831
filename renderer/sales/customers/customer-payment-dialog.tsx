/*
 * Takes a payment from a customer and sends it with the key that FormDialog supplies. Amount,
 * method and reference are kept here as the user enters them and put together as a payment at each
 * render, so what is sent is what the form shows. Once it is recorded, onChanged lets the caller
 * close the dialog and load the new balance.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { formatMoney } from '#common/format-money.ts'
import type { CustomerPaymentMethod, SafeCustomerSummary } from '#contract/customers.ts'
import { isAmountInRange } from '#renderer/ui/amount-limit.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { Field } from '#renderer/ui/field.tsx'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { AmountField, TextField } from '#renderer/ui/form-fields.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { customers } from './customer-labels.ts'

interface CustomerPaymentDialogProps {
  readonly customer: SafeCustomerSummary
  readonly onClose: () => void
  readonly onChanged: () => void
}

/** Records a payment against the customer's balance; it opens on the whole balance. */
export function CustomerPaymentDialog({ customer, onClose, onChanged }: CustomerPaymentDialogProps) {
  const t = useT()
  // Text, so that half-typed amounts can stand in the field: a balance of 120.5 starts as "120.5".
  // It is read once, at mounting, so a later balance doesn't overwrite what the user has typed.
  const [amountText, setAmountText] = useState(String(customer.balance))
  // Cash is preselected, so its hint about the shift is in sight from the start.
  const [method, setMethod] = useState<CustomerPaymentMethod>('cash')
  const [reference, setReference] = useState('')
  // An emptied field gives 0, and text that is no number gives NaN; isAmountInRange judges the
  // result before the form can be sent.
  const amount = Number(amountText)
  // A reference of nothing but spaces is sent as null, like an empty one.
  const payment = { customerId: customer.id, method, amount, reference: reference.trim() || null }
  return (
    <FormDialog
      title={t(customers.recordCustomerPayment)}
      description={
        <>
          <bdi className="wrap-anywhere">{customer.name}</bdi> · {t(common.balance)}{' '}
          <span className="font-semibold text-ink tabular-nums">{formatMoney(customer.balance)}</span>
        </>
      }
      submitLabel={t(customers.recordPayment)}
      canSubmit={isAmountInRange(amount)}
      about={`customer payment ${customer.id}`}
      send={key => ipcClient.customers.recordPayment(payment, key)}
      onSent={onChanged}
      onClose={onClose}
      closeAndReload={onChanged}
    >
      <AmountField label={t(common.amount)} value={amountText} onValueChange={setAmountText} />
      <Field
        label={t(customers.paymentMethod)}
        hint={method === 'cash' ? t(customers.cashInNoShift) : undefined}
      >
        {control => (
          <Select
            {...control}
            options={[
              { value: 'cash', text: t(common.cash) },
              { value: 'card', text: t(common.card) },
              { value: 'transfer', text: t(customers.transfer) },
            ]}
            value={method}
            onValueChange={setMethod}
          />
        )}
      </Field>
      <TextField
        isCode
        label={t(common.reference)}
        maxLength={120}
        value={reference}
        onValueChange={setReference}
      />
    </FormDialog>
  )
}
