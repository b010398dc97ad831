/*
 * Draws the head of the purchase form: the supplier, then the number, dates and places of the
 * invoice. Both components show values they are given and report an edit as a partial draft
 * through `onChange`, so the draft stays the single source of what is shown. The supplier's part
 * is given the list and the chosen supplier instead of the draft, which lets it skip drawing while
 * other fields are typed in.
 */
import { memo } from 'react'
import type { SafeSupplierSummary } from '#contract/suppliers.ts'
import { ArabicBlock } from '#renderer/ui/arabic-block.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { DayField } from '#renderer/ui/day-field.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { TextField } from '#renderer/ui/form-fields.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Arabic } from '#renderer/ui/own-direction.tsx'
import { Select } from '#renderer/ui/select.tsx'
import { purchases } from '../../purchase-labels.ts'
import { SupplierIdentitySummary } from '../../supplier-identity-summary.tsx'
import { fieldId } from './field-ids.ts'
import type { DraftProps } from './purchase-draft.ts'

/**
 * The draft is left out on purpose: it changes with every edit, and the memo would then never
 * hold. For the same reason `onChange` has to stay the same function between draws.
 */
interface SupplierChoiceProps extends Pick<DraftProps, 'onChange'> {
  readonly suppliers: readonly SafeSupplierSummary[]
  /**
   * Undefined if none is chosen, or if the chosen id isn't in the list.
   */
  readonly supplier: SafeSupplierSummary | undefined
}

/** Memoized: the list of suppliers may be long, and the form is drawn at every key. */
export const SupplierChoice = memo(function SupplierChoice({
  suppliers,
  supplier,
  onChange,
}: SupplierChoiceProps) {
  const t = useT()
  // Once a `details` element inside is opened, both parts go below each other, and the second
  // drops its top padding, which only serves the layout side by side.
  return (
    <div className="grid grid-cols-2 items-start gap-x-4 gap-y-2 has-[details[open]]:grid-cols-1">
      <Field id={fieldId('supplierId')} label={t(common.supplier)} isRequired>
        {control => (
          <Select
            {...control}
            className="h-auto! min-h-9 py-1 whitespace-normal wrap-anywhere [&::picker-icon]:shrink-0"
            disabled={suppliers.length === 0}
            placeholder={t(purchases.selectSupplier)}
            options={suppliers.map(({ id, name }) => ({ value: id, text: name }))}
            value={supplier?.id ?? ''}
            onValueChange={supplierId => onChange({ supplierId })}
          />
        )}
      </Field>
      <div className="not-has-[details[open]]:pt-6.5">
        {supplier ? (
          <SupplierIdentitySummary supplier={supplier} />
        ) : (
          <p className="py-2 text-quiet">
            <Arabic>أنشئ المورد من إدارة الموردين ثم اختره هنا.</Arabic>
          </p>
        )}
      </div>
    </div>
  )
})

/** What the head of the supplier's invoice says, and where the goods went. */
export function InvoiceFields({ draft, onChange }: DraftProps) {
  // `field` is both the key that is read and the key that is written back. Inside the handler,
  // `text` is what was typed, not this function.
  const text = (field: 'supplierInvoiceNumber' | 'branchName' | 'warehouseName', label: string) => (
    <TextField
      isCode={field === 'supplierInvoiceNumber'}
      label={label}
      maxLength={120}
      value={draft[field]}
      onValueChange={text => onChange({ [field]: text })}
    />
  )
  // Only the due date may lie ahead, so it's a deadline; the other two are days in the past.
  const day = (field: 'invoiceDate' | 'receivedAt' | 'dueAt', label: string) => (
    <DayField
      id={fieldId(field)}
      kind={field === 'dueAt' ? 'deadline' : 'past'}
      label={label}
      value={draft[field]}
      onValueChange={day => onChange({ [field]: day })}
    />
  )
  // Six fields in three columns, so the order of the calls gives two rows. Their labels are Arabic
  // in either language and don't go through `t`.
  return (
    <ArabicBlock className="grid grid-cols-3 gap-x-4 gap-y-2">
      {text('supplierInvoiceNumber', 'رقم فاتورة المورد الأصلية')}
      {day('invoiceDate', 'تاريخ الفاتورة')}
      {day('receivedAt', 'تاريخ الاستلام')}
      {day('dueAt', 'تاريخ الاستحقاق (أو حسب شروط المورد)')}
      {text('branchName', 'الفرع')}
      {text('warehouseName', 'المستودع')}
    </ArabicBlock>
  )
}
