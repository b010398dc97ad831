import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { formatMoney } from '#common/format-money.ts'
import type { CustomerPaymentMethod, SafeCustomerSummary } from '#contract/customers.ts'
import { amountOutOfRange, isAmountInRange } from '#renderer/ui/amount-limit.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { parseDecimalInput } from '#renderer/ui/decimal-text.ts'
import { Field } from '#renderer/ui/field.tsx'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { LocaleTextInput } from '#renderer/ui/locale-text-input.tsx'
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
  const [amountText, setAmountText] = useState(String(customer.balance))
  const [method, setMethod] = useState<CustomerPaymentMethod>('cash')
  const [reference, setReference] = useState('')
  const amount = parseDecimalInput(amountText)
  const isInRange = isAmountInRange(amount)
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
      canSubmit={isInRange}
      send={() => ipcClient.customers.recordPayment(payment)}
      onSent={onChanged}
      onClose={onClose}
    >
      <Field label={t(common.amount)} error={isInRange ? undefined : t(amountOutOfRange)}>
        {control => (
          <Input
            {...control}
            type="number"
            value={amountText}
            onChange={event => setAmountText(event.target.value)}
          />
        )}
      </Field>
      <Field label={t(customers.paymentMethod)}>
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
      <Field label={t(common.reference)}>
        {control => (
          <LocaleTextInput
            {...control}
            maxLength={120}
            value={reference}
            onChange={event => setReference(event.target.value)}
          />
        )}
      </Field>
    </FormDialog>
  )
}
