/*
 * Offers the ways to pay a supplier as a select field, and exports their labels for use elsewhere.
 * The parent holds the chosen method.
 */
import type { SupplierPaymentMethod } from '#contract/supplier-accounts.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { Field } from '#renderer/ui/field.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { purchases } from './purchase-labels.ts'

/**
 * The Record type makes a new payment method fail to compile until it has a label here.
 */
export const PAYMENT_METHOD_LABELS: Record<SupplierPaymentMethod, Label> = {
  cash: common.cash,
  card: common.card,
  transfer: purchases.transfer,
}

/**
 * Sets the order of the options. Unlike the labels, a method missing here isn't reported by the
 * compiler.
 */
const METHODS = ['cash', 'card', 'transfer'] as const

interface PaymentMethodFieldProps {
  readonly label: string
  readonly hint?: string
  readonly value: SupplierPaymentMethod
  readonly onValueChange: (method: SupplierPaymentMethod) => void
}

/** How a supplier is paid. */
export function PaymentMethodField({ label, hint, ...choice }: PaymentMethodFieldProps) {
  const t = useT()
  const options = METHODS.map(value => ({ value, text: t(PAYMENT_METHOD_LABELS[value]) }))
  return (
    <Field label={label} hint={hint}>
      {control => <Select {...control} options={options} {...choice} />}
    </Field>
  )
}
