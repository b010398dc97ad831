/*
 * Controlled fields for forms: the caller holds each text and gets every change through
 * `onValueChange`. `AmountField` checks the text on each render and hands the outcome to
 * `NumberField` as its error, while `NotesField` is a `TextField` with a fixed label and length.
 * `Field` supplies the attributes that tie each control to its label and note.
 */
import type { ReactNode } from 'react'
import { MAX_AMOUNT } from '#common/decimal.ts'
import { formatMoney } from '#common/format-money.ts'
import { amountOutOfRange, typedAmount, typedSignedAmount } from './amount-limit.ts'
import { common } from './common-labels.ts'
import { Field } from './field.tsx'
import { Input } from './input.tsx'
import { type Label, useT } from './language.ts'
import { LocaleTextInput } from './locale-text-input.tsx'

interface TextProps {
  readonly value: string
  readonly onValueChange: (text: string) => void
}

interface NumberFieldProps extends TextProps {
  readonly label: ReactNode
  readonly hint?: string
  readonly placeholder?: string
  /**
   * Required even when undefined, so that a caller can't forget to pass the outcome of its check.
   */
  readonly error: string | undefined
}

/**
 * A browser's number input reports an empty string while its entry is no valid number, such as a
 * lone minus.
 */
export const NumberField = ({ label, hint, placeholder, error, value, onValueChange }: NumberFieldProps) => (
  <Field label={label} hint={hint} error={error}>
    {control => (
      <Input
        {...control}
        type="number"
        placeholder={placeholder}
        autoComplete="off"
        value={value}
        onChange={event => onValueChange(event.target.value)}
        // typing replaces the proposed number: 15 in front of a 0 would give 150
        onFocus={event => event.target.select()}
      />
    )}
  </Field>
)

const signedAmountOutOfRange: Label = {
  en: `Enter an amount of at most ${formatMoney(MAX_AMOUNT)}, with or without a minus sign.`,
  ar: `أدخل مبلغاً لا يتجاوز ${formatMoney(MAX_AMOUNT)}، بإشارة السالب أو بدونها.`,
}

interface AmountFieldProps extends TextProps {
  readonly label: ReactNode
  readonly hint?: string
  readonly isSigned?: boolean
}

/** Refuses, under the field, an amount that no request would take. */
export function AmountField({ isSigned, ...field }: AmountFieldProps) {
  const t = useT()
  // The refusal is only shown: the text has already reached the caller. Undefined alone counts as
  // refused, so an amount of 0 isn't turned down for being falsy.
  const amount = isSigned ? typedSignedAmount(field.value) : typedAmount(field.value)
  const refusal = isSigned ? signedAmountOutOfRange : amountOutOfRange
  return <NumberField {...field} error={amount === undefined ? t(refusal) : undefined} />
}

interface TextFieldProps extends TextProps {
  readonly label: string
  readonly placeholder?: string
  readonly maxLength: number
  readonly isRequired?: boolean
  /** Such as a reference: it keeps what a scanner types. */
  readonly isCode?: boolean
}

/**
 * For ordinary text `data-keeps-scan` is left out altogether, since React would write false as
 * "false" and the attribute would still be present.
 */
export const TextField = ({
  label,
  placeholder,
  maxLength,
  isRequired,
  isCode,
  value,
  onValueChange,
}: TextFieldProps) => (
  <Field label={label} isRequired={isRequired}>
    {control => (
      <LocaleTextInput
        {...control}
        data-keeps-scan={isCode || undefined}
        autoComplete="off"
        placeholder={placeholder}
        maxLength={maxLength}
        value={value}
        onChange={event => onValueChange(event.target.value)}
      />
    )}
  </Field>
)

export function NotesField(props: TextProps) {
  const t = useT()
  return <TextField {...props} label={t(common.notes)} maxLength={500} />
}
