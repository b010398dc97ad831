import { type FocusEvent, type KeyboardEvent, type ReactNode, useRef, useState } from 'react'
import { formatDecimalInput, parseDecimalInput, sanitizeDecimalInput } from '#renderer/ui/decimal-text.ts'
import { Input, type InputProps } from '#renderer/ui/input.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { MoneyInput } from '#renderer/ui/money-input.tsx'
import { focusBarcode } from './register-fields.ts'
import { register } from './register-labels.ts'

interface NumberFieldProps extends Pick<InputProps, 'id' | 'aria-label' | 'tabIndex' | 'className'> {
  readonly value: number
  readonly onValueChange: (value: number) => void
}

interface QuantityFieldProps extends NumberFieldProps {
  readonly refusalOf: (quantity: number) => Label | undefined
}

export function QuantityField({ value, onValueChange, refusalOf, ...input }: QuantityFieldProps) {
  const { text, edit, refusal, control } = useDraft({
    value,
    onValueChange,
    refusalOf: quantity => (Number.isInteger(quantity) ? refusalOf(quantity) : register.wholeQuantity),
    least: 1,
  })
  return (
    <Refusing refusal={refusal}>
      <Input
        {...input}
        {...control}
        inputMode="numeric"
        dir="ltr"
        value={text ?? String(value)}
        // keeps a decimal point, or 1.5 would sell 15
        clean={text => sanitizeDecimalInput(text, Number.POSITIVE_INFINITY)}
        onChange={event => edit(event.target.value)}
      />
    </Refusing>
  )
}

interface DiscountFieldProps extends NumberFieldProps {
  /** What the goods cost without it. */
  readonly price: number
}

export function DiscountField({ value, onValueChange, price, ...input }: DiscountFieldProps) {
  const refusalOf = (amount: number) => (amount > price ? register.discountAbovePrice : undefined)
  const { text, edit, refusal, control } = useDraft({ value, onValueChange, refusalOf, least: 0 })
  return (
    <Refusing refusal={refusal}>
      <MoneyInput {...input} {...control} value={text ?? formatDecimalInput(value)} onValueChange={edit} />
    </Refusing>
  )
}

/**
 * Keeps the text as typed while the field has the focus. The cart follows each key; a text that it can't take
 * puts back the number from before the edit, so that a refused 20000 doesn't leave 2000.
 */
function useDraft({
  value,
  onValueChange,
  refusalOf,
  least,
}: QuantityFieldProps & { readonly least: number }) {
  const [draft, setDraft] = useState<{ text: string; number: number; refusal: Label | undefined }>()
  const before = useRef(value)
  function edit(text: string) {
    const number = parseDecimalInput(text)
    const refusal = refusalOf(number)
    setDraft({ text, number, refusal })
    // blur reformats the text; that must not write the number into a cart that was just cleared
    if (number === (draft?.number ?? value)) return
    onValueChange(refusal || number < least ? before.current : number)
  }
  const control = {
    autoComplete: 'off',
    maxLength: 20,
    'aria-invalid': draft?.refusal && true,
    onFocus(event: FocusEvent<HTMLInputElement>) {
      before.current = value
      event.currentTarget.select()
    },
    onBlur: () => setDraft(undefined),
    onKeyDown(event: KeyboardEvent) {
      if (event.key === 'Enter' && !draft?.refusal) focusBarcode()
    },
  }
  return { text: draft?.text, refusal: draft?.refusal, edit, control }
}

interface RefusingProps {
  readonly refusal: Label | undefined
  readonly children: ReactNode
}

/** Shows the refusal beside the field: under it, a row has no room. */
function Refusing({ refusal, children }: RefusingProps) {
  const t = useT()
  return (
    <div className="relative flex items-center">
      {children}
      {refusal && (
        <p
          role="alert"
          className="absolute inset-e-full z-20 me-2 w-max max-w-44 rounded-small bg-bad px-2 py-0.5 text-start text-tiny font-medium whitespace-normal text-on-bad"
        >
          {t(refusal)}
        </p>
      )}
    </div>
  )
}
