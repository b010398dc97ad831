/*
 * Draws a select and a number box that edit one text, the line's `recovery`. Neither keeps a value
 * of its own: each hands its new text to `onEdit`, and the changed line comes back as a prop. The
 * select finds its choice by way of basis points, while the box shows the text just as it was
 * typed.
 */
import { fromBasisPoints } from '#common/decimal.ts'
import { Field } from '#renderer/ui/field.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { isRecovery } from './draft-faults.ts'
import { lineFieldId } from './field-ids.ts'
import { newPurchase } from './new-purchase-labels.ts'
import { type DraftLine, recoveryBpsOf } from './purchase-draft.ts'

interface RecoveryFieldsProps {
  readonly line: DraftLine
  /**
   * Makes the choice required: it marks the label, sets `data-stop`, and is needed for an empty
   * choice to count as invalid.
   */
  readonly isTaxed: boolean
  /**
   * While false, a missing choice isn't marked, even on a taxed line. The percentage box doesn't
   * heed it and marks a faulty text at once.
   */
  readonly marksMissing: boolean
  readonly onEdit: (edit: Partial<DraftLine>) => void
}

/** How much of a line's VAT the shop may deduct: one value, chosen from a list or typed as a percentage. */
export function RecoveryFields({
  line: { product, recovery },
  isTaxed,
  marksMissing,
  onEdit,
}: RecoveryFieldsProps) {
  const t = useT()
  const basisPoints = recoveryBpsOf(recovery)
  // Compared with undefined and not tested for truth, since 0 basis points are a real choice, "0",
  // while '' stands for none.
  const chosen = basisPoints === undefined ? '' : String(fromBasisPoints(basisPoints))
  const options = [
    { value: '', text: t(newPurchase.recoveryUnchosen) },
    { value: '100', text: t(newPurchase.fullyRecoverable) },
    { value: '0', text: t(newPurchase.notRecoverable) },
  ]
  // The select needs an option for its value. If `chosen` is "50", none of the three fits, so
  // "50%" is added. The array is built anew in each render, so an earlier percentage doesn't stay
  // in the list.
  if (!options.some(({ value }) => value === chosen)) options.push({ value: chosen, text: `${chosen}%` })
  return (
    <>
      <Field
        id={lineFieldId(product.id, 'recoveryChoice')}
        label={t(newPurchase.recovery)}
        isRequired={isTaxed}
      >
        {control => (
          <Select
            {...control}
            data-stop={isTaxed}
            aria-invalid={(marksMissing && isTaxed && chosen === '') || undefined}
            options={options}
            value={chosen}
            onValueChange={recovery => onEdit({ recovery })}
          />
        )}
      </Field>
      <Field id={lineFieldId(product.id, 'recovery')} label={t(newPurchase.percentage)}>
        {control => (
          <Input
            {...control}
            type="number"
            autoComplete="off"
            maxLength={7}
            className="text-right"
            title={t(newPurchase.partialRecovery)}
            aria-label={t(newPurchase.partialRecovery)}
            aria-invalid={!isRecovery(recovery) || undefined}
            value={recovery}
            onChange={event => onEdit({ recovery: event.target.value })}
          />
        )}
      </Field>
    </>
  )
}
