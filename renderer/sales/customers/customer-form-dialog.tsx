/*
 * Creates a customer or edits an existing one with the same fields, depending on whether
 * `customer` is given. The entries stay text while they are typed; inputOf turns them into a
 * request when the form is sent, and updateOf narrows that to the changes for an edit. FormDialog
 * supplies the key that goes along with each request.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { toAsciiDigits } from '#common/unicode-text.ts'
import type { SafeCustomerSummary } from '#contract/customers.ts'
import { isAmountInRange } from '#renderer/ui/amount-limit.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { Field } from '#renderer/ui/field.tsx'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { AmountField } from '#renderer/ui/form-fields.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { LocaleTextInput } from '#renderer/ui/locale-text-input.tsx'
import { useSent } from '#renderer/ui/use-sent.ts'
import { type CustomerEntries, entriesOf, inputOf, updateOf } from './customer-entries.ts'
import { customers } from './customer-labels.ts'

interface CustomerFormProps {
  /** Absent for a new one. */
  readonly customer?: SafeCustomerSummary
  /**
   * Leaves without a reload, unlike onChanged.
   */
  readonly onClose: () => void
  /** The caller closes the dialog and reloads. */
  readonly onChanged: () => void
}

export function CustomerFormDialog({ customer, onClose, onChanged }: CustomerFormProps) {
  const t = useT()
  // Read once, when the dialog mounts. A different customer passed to a mounted dialog would leave
  // the old entries in place, so it has to be mounted anew for each.
  const [entries, setEntries] = useState(() => entriesOf(customer))
  // What this dialog has sent so far. An edit passes it to updateOf, so that the comparison knows
  // of those entries besides the ones the form opened with.
  const { sent, sending } = useSent<CustomerEntries>()
  // Merges into the latest entries, not those of this render, so two changes in a row both
  // survive.
  const change = (part: Partial<CustomerEntries>) => setEntries(entries => ({ ...entries, ...part }))
  return (
    <FormDialog
      about={customer ? `customer ${customer.id}` : 'new customer'}
      send={key =>
        customer
          ? sending(entries, ipcClient.customers.update(updateOf(customer, sent, entries), key))
          : ipcClient.customers.create(inputOf(entries), key)
      }
      closeAndReload={onChanged}
      title={t(customer ? customers.editCustomer : customers.createCustomer)}
      submitLabel={t(customer ? common.save : common.create)}
      canSubmit={isAmountInRange(Number(entries.creditLimit))}
      onSent={onChanged}
      onClose={onClose}
    >
      <Field label={t(common.name)} isRequired>
        {control => (
          <LocaleTextInput
            {...control}
            value={entries.name}
            onChange={event => change({ name: event.target.value })}
          />
        )}
      </Field>
      <Field label={t(common.phone)}>
        {control => (
          <Input
            {...control}
            type="tel"
            maxLength={32}
            className="rtl:text-right"
            value={entries.phone}
            onChange={event => change({ phone: toAsciiDigits(event.target.value) })}
          />
        )}
      </Field>
      <AmountField
        label={t(customers.creditLimit)}
        hint={t(customers.zeroIsNoLimit)}
        value={entries.creditLimit}
        onValueChange={creditLimit => change({ creditLimit })}
      />
    </FormDialog>
  )
}
