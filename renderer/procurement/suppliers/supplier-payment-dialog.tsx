/*
 * Records a payment to a supplier, either for one purchase or against the balance. The outer
 * component stays mounted and remembers the payment method, while the inner form exists just while
 * the dialog is open and holds the amount and the reference. The form sends through whichever
 * service the caller names, and on success the caller closes it and reloads.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { formatMoney } from '#common/format-money.ts'
import type { SafePurchaseSummary } from '#contract/purchases.ts'
import type { SupplierPaymentMethod } from '#contract/supplier-accounts.ts'
import type { SafeSupplierSummary } from '#contract/suppliers.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { isAmountInRange } from '#renderer/ui/amount-limit.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { FormDialog } from '#renderer/ui/form-dialog.tsx'
import { AmountField, TextField } from '#renderer/ui/form-fields.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { PaymentMethodField } from '../payment-method-field.tsx'
import { suppliers } from '../supplier-labels.ts'

interface SupplierPaymentDialogProps {
  readonly open: boolean
  /** Absent for a purchase whose supplier is disabled: the dialog then says that it can't be paid. */
  readonly supplier: Pick<SafeSupplierSummary, 'id' | 'name' | 'balance'> | undefined
  /** The invoice to settle; without one, the payment goes against the supplier's balance. */
  readonly purchase?: Pick<SafePurchaseSummary, 'id' | 'invoiceNumber' | 'balanceDue'>
  /** Both record the same payment; one needs "suppliers.pay", the other "purchases.pay". */
  readonly through: 'suppliers' | 'purchases'
  /**
   * Shows the reference field. Without it the payment is sent with a null reference.
   */
  readonly asksReference?: boolean
  readonly onOpenChange: (open: boolean) => void
  /** The caller closes the dialog and reloads. */
  readonly onCompleted: () => void
}

/** Records a payment to a supplier. Mounted with its screen, so the next payment offers the same method. */
export function SupplierPaymentDialog({ open, ...form }: SupplierPaymentDialogProps) {
  // Held above the form, whose own state is lost on closing. After a payment by another method,
  // the next opening offers that one instead of cash.
  const [method, setMethod] = useState<SupplierPaymentMethod>('cash')
  // When closed this gives `false`, which React draws as nothing. Unmounting the form is what
  // makes the next payment start from its own suggested amount.
  return open && <PaymentForm {...form} method={method} setMethod={setMethod} />
}

/**
 * `open` is left out because this form is mounted only while it is true.
 */
interface PaymentFormProps extends Omit<SupplierPaymentDialogProps, 'open'> {
  readonly method: SupplierPaymentMethod
  readonly setMethod: (method: SupplierPaymentMethod) => void
}

const supplierDisabled: Label = {
  en: 'This supplier is disabled. Re-enable it to record a payment.',
  ar: 'هذا المورد معطل. أعد تفعيله لتسجيل دفعة.',
}

/**
 * Shown as a hint under the method while cash is chosen; it informs the user and doesn't block the
 * payment.
 */
const cashInNoShift: Label = {
  en: 'No shift counts this cash. Taken from the drawer, it will be missing there.',
  ar: 'لا تُحتسب هذه الدفعة النقدية في أي وردية، وإن أُخذت من الدرج فستظهر نقصًا فيه.',
}

function PaymentForm(props: PaymentFormProps) {
  const { supplier, purchase, through, asksReference, method, setMethod, onOpenChange, onCompleted } = props
  const t = useT()
  // With 120 due on the purchase and a balance of 500, "120" is suggested; without a purchase,
  // "500". As `??` passes over null and undefined only, a purchase with 0 due suggests "0" and not
  // the balance. The value is read once, on mounting, so later props don't overwrite what was
  // typed.
  const [amountText, setAmountText] = useState(String(purchase?.balanceDue ?? supplier?.balance ?? ''))
  const [reference, setReference] = useState('')
  // Empty text becomes 0 and text that isn't a number becomes NaN; `isAmountInRange` then decides
  // whether the form can be submitted.
  const amount = Number(amountText)
  // A null `purchaseId` puts the payment against the balance. A reference of nothing but spaces is
  // sent as null.
  const payment = { purchaseId: purchase?.id ?? null, method, amount, reference: reference.trim() || null }
  // Without a supplier the dialog still opens, to show the warning: `canSubmit` is then false, and
  // `send` has nothing to record.
  return (
    <FormDialog
      title={t(suppliers.recordSupplierPayment)}
      description={
        supplier && (
          <>
            <bdi className="wrap-anywhere">{supplier.name}</bdi> · {t(common.balance)}{' '}
            <span className="font-semibold text-ink tabular-nums">{formatMoney(supplier.balance)}</span>
          </>
        )
      }
      submitLabel={t(suppliers.recordPayment)}
      canSubmit={supplier !== undefined && isAmountInRange(amount)}
      about={`${through} payment ${purchase?.id ?? supplier?.id}`}
      send={async key =>
        supplier && ipcClient[through].recordPayment({ supplierId: supplier.id, ...payment }, key)
      }
      onSent={onCompleted}
      onClose={() => onOpenChange(false)}
      closeAndReload={onCompleted}
    >
      {!supplier && <Alert tone="warn">{t(supplierDisabled)}</Alert>}
      <AmountField
        label={t(common.amount)}
        hint={purchase?.invoiceNumber ? `${t(common.invoice)} ${purchase.invoiceNumber}` : undefined}
        value={amountText}
        onValueChange={setAmountText}
      />
      <PaymentMethodField
        label={t(common.method)}
        hint={method === 'cash' ? t(cashInNoShift) : undefined}
        value={method}
        onValueChange={setMethod}
      />
      {asksReference && (
        <TextField
          isCode
          label={t(common.reference)}
          maxLength={120}
          value={reference}
          onValueChange={setReference}
        />
      )}
    </FormDialog>
  )
}
