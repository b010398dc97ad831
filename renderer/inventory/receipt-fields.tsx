/*
 * Draws the fields that a receipt adds to the stock dialog. It keeps no state: the values come in
 * with the form, and each field reports only its own entry, which the dialog merges with the rest.
 */
import { DayField } from '#renderer/ui/day-field.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { AmountField } from '#renderer/ui/form-fields.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { inventory } from './inventory-labels.ts'
import type { StockActionForm } from './stock-action.ts'

interface ReceiptFieldsProps {
  readonly form: StockActionForm
  /**
   * Makes the expiry date a required field. The dialog sets it when the chosen product tracks
   * expiry, so it can change as the product does.
   */
  readonly needsExpiry: boolean
  readonly onChange: (entries: Partial<StockActionForm>) => void
}

/** What only a receipt has: the cost, and the dates and number of its batch. */
export function ReceiptFields({ form, needsExpiry, onChange }: ReceiptFieldsProps) {
  const t = useT()
  // The production date is passed on as the earliest expiry date. The batch number is kept left to
  // right even in the Arabic layout.
  return (
    <>
      <AmountField
        label={t(inventory.unitCost)}
        value={form.unitCost}
        onValueChange={unitCost => onChange({ unitCost })}
      />
      <DayField
        kind="past"
        label={t(inventory.productionDate)}
        value={form.producedAt}
        onValueChange={producedAt => onChange({ producedAt })}
      />
      <DayField
        kind="deadline"
        label={t(inventory.expiryDate)}
        isRequired={needsExpiry}
        min={form.producedAt}
        value={form.expiresAt}
        onValueChange={expiresAt => onChange({ expiresAt })}
      />
      <Field label={t(inventory.batchNumber)}>
        {control => (
          <Input
            {...control}
            data-keeps-scan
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
