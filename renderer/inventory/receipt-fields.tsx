import { Field } from '#renderer/ui/field.tsx'
import { AmountField } from '#renderer/ui/form-fields.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { inventory } from './inventory-labels.ts'
import type { StockActionForm } from './stock-action.ts'

interface ReceiptFieldsProps {
  readonly form: StockActionForm
  readonly needsExpiry: boolean
  readonly onChange: (entries: Partial<StockActionForm>) => void
}

/** What only a receipt has: the cost, and the dates and number of its batch. */
export function ReceiptFields({ form, needsExpiry, onChange }: ReceiptFieldsProps) {
  const t = useT()
  const day = (name: 'producedAt' | 'expiresAt', min?: string) => (control: object) => (
    <Input
      {...control}
      type="date"
      min={min}
      max="9999-12-31"
      value={form[name]}
      onChange={event => onChange({ [name]: event.target.value })}
    />
  )
  return (
    <>
      <AmountField
        label={t(inventory.unitCost)}
        value={form.unitCost}
        onValueChange={unitCost => onChange({ unitCost })}
      />
      <Field label={t(inventory.productionDate)}>{day('producedAt')}</Field>
      <Field label={t(inventory.expiryDate)} isRequired={needsExpiry}>
        {day('expiresAt', form.producedAt)}
      </Field>
      <Field label={t(inventory.batchNumber)}>
        {control => (
          <Input
            {...control}
            dir="ltr"
            autoComplete="off"
            maxLength={60}
            value={form.batchNumber}
            onChange={event => onChange({ batchNumber: event.target.value })}
          />
        )}
      </Field>
    </>
  )
}
