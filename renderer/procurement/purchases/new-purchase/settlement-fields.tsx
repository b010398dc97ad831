/*
 * Edits what belongs to the whole invoice and not to one line. Nothing is kept here: the fields
 * show texts of the draft and hand partial edits to `onChange`, so a faulty entry stays as typed
 * and is only marked. The typed payment and those set aside are separate parts of the draft; a
 * button moves the one to the others, and removing one of those leaves the typed payment alone.
 */
import { Plus } from 'lucide-react'
import { flushSync } from 'react-dom'
import { formatMoney } from '#common/format-money.ts'
import { ArabicBlock } from '#renderer/ui/arabic-block.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { parseDecimalInput } from '#renderer/ui/decimal-text.ts'
import { Field } from '#renderer/ui/field.tsx'
import { focusFieldById } from '#renderer/ui/field-focus.ts'
import { NotesField } from '#renderer/ui/form-fields.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { MoneyInput } from '#renderer/ui/money-input.tsx'
import { PAYMENT_METHOD_LABELS, PaymentMethodField } from '../../payment-method-field.tsx'
import { purchases } from '../../purchase-labels.ts'
import { isAmount, isRecovery } from './draft-faults.ts'
import { fieldId } from './field-ids.ts'
import { type DraftProps, paymentsOf } from './purchase-draft.ts'

/** What stands under the lines of an invoice: its discount, extra costs and payments. */
export function SettlementFields(props: DraftProps) {
  // `props` is also passed on whole, as the amounts and the earlier payments need the same draft
  // and callback.
  const { draft, onChange } = props
  const t = useT()
  return (
    <div className="grid grid-cols-4 gap-x-4 gap-y-3">
      <DraftAmount {...props} field="purchaseDiscount" label={t(purchases.invoiceDiscount)} />
      <ArabicBlock className="col-span-3 grid grid-cols-subgrid">
        <DraftAmount {...props} field="additionalCost" label="تكاليف إضافية قبل الضريبة" />
        <DraftAmount {...props} field="additionalTax" label="ضريبة التكاليف الإضافية" />
        <Field id={fieldId('additionalRecovery')} label="نسبة استرداد ضريبتها (%)">
          {control => (
            <Input
              {...control}
              type="number"
              autoComplete="off"
              maxLength={7}
              className="text-right"
              aria-invalid={!isRecovery(draft.additionalRecovery) || undefined}
              value={draft.additionalRecovery}
              onChange={event => onChange({ additionalRecovery: event.target.value })}
            />
          )}
        </Field>
      </ArabicBlock>
      <DraftAmount {...props} field="paymentAmount" label={t(purchases.paymentAmount)} />
      <PaymentMethodField
        label={t(purchases.paymentMethod)}
        value={draft.paymentMethod}
        onValueChange={paymentMethod => onChange({ paymentMethod })}
      />
      <EarlierPayments {...props} />
      <div className="col-span-full">
        <NotesField value={draft.notes} onValueChange={notes => onChange({ notes })} />
      </div>
    </div>
  )
}

interface DraftAmountProps extends DraftProps {
  /**
   * The name does three jobs: it makes the field's id, picks the text from the draft and is the
   * key of the edit. A further name must therefore be a text field of the draft.
   */
  readonly field: 'purchaseDiscount' | 'additionalCost' | 'additionalTax' | 'paymentAmount'
  readonly label: string
}

/**
 * The computed key limits an edit to one field: typing 12.5 as the additional cost sends `{
 * additionalCost: '12.5' }`. `|| undefined` leaves `aria-invalid` out for a good amount, where it
 * would otherwise be false.
 */
const DraftAmount = ({ field, label, draft, onChange }: DraftAmountProps) => (
  <Field id={fieldId(field)} label={label}>
    {control => (
      <MoneyInput
        {...control}
        aria-invalid={!isAmount(draft[field]) || undefined}
        value={draft[field]}
        onValueChange={text => onChange({ [field]: text })}
      />
    )}
  </Field>
)

/** Sets the typed payment aside, for an invoice that is paid in several ways. */
function EarlierPayments({ draft, onChange }: DraftProps) {
  const { earlierPayments, paymentAmount } = draft
  // Adding and removing both take the pressed button out of use: adding sets the amount to '0',
  // which disables it, and removing takes away the last button of the list. The focus would be
  // lost with it, so it goes to the payment amount.
  const change = (edit: Parameters<DraftProps['onChange']>[0]) => {
    // Has the edit rendered before the next line runs. Otherwise React could put the update off
    // until after the handler, and the focus would go to a field that still shows the old amount.
    flushSync(() => onChange(edit))
    focusFieldById(fieldId('paymentAmount'))
  }
  // Setting aside needs a valid amount above zero, so '0' can't be added. The new list and the '0'
  // travel in one edit, so no render shows the amount both typed and set aside. Removing goes by
  // position, as equal payments can't be told apart otherwise: of three, `toSpliced(1, 1)` leaves
  // the first and third, in a new array.
  return (
    <div className="col-span-2 flex flex-wrap items-start gap-2 pt-7">
      <Button
        lang="ar"
        disabled={parseDecimalInput(paymentAmount) <= 0 || !isAmount(paymentAmount)}
        onClick={() => change({ earlierPayments: paymentsOf(draft), paymentAmount: '0' })}
      >
        <Plus />
        إضافة دفعة أخرى
      </Button>
      {earlierPayments.map(({ method, amount }, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two payments can be alike
        <ArabicBlock key={position} className="flex h-9 items-center gap-1 rounded-small bg-sunken ps-3">
          <span className="tabular-nums">
            {PAYMENT_METHOD_LABELS[method].ar}: {formatMoney(amount)}
          </span>
          <Button
            look="ghost"
            size="small"
            onClick={() => change({ earlierPayments: earlierPayments.toSpliced(position, 1) })}
          >
            إزالة
          </Button>
        </ArabicBlock>
      ))}
    </div>
  )
}
