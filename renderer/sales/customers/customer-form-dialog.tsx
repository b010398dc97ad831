import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { toAsciiDigits } from '#common/unicode-text.ts'
import type { CreateCustomerInput, SafeCustomerSummary } from '#contract/customers.ts'
import { isAmountInRange } from '#renderer/ui/amount-limit.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { Field } from '#renderer/ui/field.tsx'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { AmountField } from '#renderer/ui/form-fields.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { LocaleTextInput } from '#renderer/ui/locale-text-input.tsx'
import { createCustomer } from './create-customer.ts'
import { customers } from './customer-labels.ts'

interface FormEnds {
  readonly onClose: () => void
  readonly onChanged: () => void
}

export const CreateCustomerDialog = (ends: FormEnds) => (
  <CustomerForm
    title={customers.createCustomer}
    submitLabel={common.create}
    opening={{ name: '', phone: null, creditLimit: 0 }}
    send={createCustomer}
    {...ends}
  />
)

/** Sends only its three fields, so the buyer details that the register has stored stay. */
export const EditCustomerDialog = ({
  customer,
  ...ends
}: FormEnds & { readonly customer: SafeCustomerSummary }) => (
  <CustomerForm
    title={customers.editCustomer}
    submitLabel={common.save}
    opening={customer}
    send={entries => ipcClient.customers.update({ customerId: customer.id, ...entries })}
    {...ends}
  />
)

type Entries = Pick<CreateCustomerInput, 'name' | 'phone' | 'creditLimit'>

interface CustomerFormProps extends FormEnds {
  readonly title: Label
  readonly submitLabel: Label
  readonly opening: Entries
  readonly send: (entries: Entries) => Promise<unknown>
}

function CustomerForm({ title, submitLabel, opening, send, onClose, onChanged }: CustomerFormProps) {
  const t = useT()
  const [name, setName] = useState(opening.name)
  const [phone, setPhone] = useState(opening.phone ?? '')
  const [limitText, setLimitText] = useState(String(opening.creditLimit))
  const creditLimit = Number(limitText)
  return (
    <FormDialog
      title={t(title)}
      submitLabel={t(submitLabel)}
      canSubmit={isAmountInRange(creditLimit)}
      send={() => send({ name, phone: phone.trim() || null, creditLimit })}
      onSent={onChanged}
      onClose={onClose}
    >
      <Field label={t(common.name)} isRequired>
        {control => (
          <LocaleTextInput {...control} value={name} onChange={event => setName(event.target.value)} />
        )}
      </Field>
      <Field label={t(common.phone)}>
        {control => (
          <Input
            {...control}
            type="tel"
            maxLength={32}
            className="rtl:text-right"
            value={phone}
            onChange={event => setPhone(toAsciiDigits(event.target.value))}
          />
        )}
      </Field>
      <AmountField
        label={t(customers.creditLimit)}
        hint={t(customers.zeroIsNoLimit)}
        value={limitText}
        onValueChange={setLimitText}
      />
    </FormDialog>
  )
}
