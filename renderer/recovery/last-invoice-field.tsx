/*
 * Draws the field for the last printed invoice number together with a checkbox for when nobody
 * knows it. Both write to the one value that the parent holds: a string is what was typed, null
 * means unknown. The component keeps no state of its own, so what is shown follows from value
 * alone.
 */
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { recovery } from './recovery-labels.ts'

interface LastInvoiceFieldProps {
  /** As it is typed; null if nobody knows it. */
  readonly value: string | null
  /**
   * Gets null when the checkbox is ticked and an empty string when it is cleared, so a number
   * typed before ticking doesn't come back.
   */
  readonly onValueChange: (value: string | null) => void
  readonly hint?: string
  readonly error: string | undefined
}

/** Asks for what a lost database can't tell: above which number the invoices go on. */
export function LastInvoiceField({ value, onValueChange, hint, error }: LastInvoiceFieldProps) {
  const t = useT()
  // Null and an empty string look alike in the input, but only null disables it and lifts the
  // required mark.
  return (
    <div className="flex flex-col gap-2">
      <Field label={t(recovery.lastInvoice)} hint={hint} error={error} isRequired={value !== null}>
        {control => (
          <Input
            {...control}
            dir="ltr"
            className="max-w-60 tabular-nums rtl:text-right"
            autoComplete="off"
            maxLength={60}
            disabled={value === null}
            value={value ?? ''}
            onChange={event => onValueChange(event.target.value)}
          />
        )}
      </Field>
      <Checkbox
        checked={value === null}
        onCheckedChange={isUnknown => onValueChange(isUnknown ? null : '')}
        description={t(recovery.lastInvoiceGap)}
      >
        {t(recovery.lastInvoiceUnknown)}
      </Checkbox>
    </div>
  )
}
