import { toAsciiDigits } from '#common/unicode-text.ts'
import { Field } from './field.tsx'
import type { InputProps } from './input.tsx'
import { type Label, useT } from './language.ts'
import { LocaleTextInput } from './locale-text-input.tsx'

interface DraftFieldProps<Name extends string, Draft extends Readonly<Record<Name, string>>>
  extends Pick<InputProps, 'autoComplete' | 'autoFocus' | 'inputMode' | 'disabled'> {
  readonly draft: Draft
  readonly onChange: (draft: Draft) => void
  /** Which of the draft's texts is edited. */
  readonly name: Name
  readonly label: Label
  readonly hint?: Label
  readonly error?: Label | false
  readonly maxLength?: number
  readonly isRequired?: boolean
  /** Numbers, codes and addresses stand left to right on an Arabic screen too, with the digits 0 to 9. */
  readonly isLatin?: boolean
  /** Over all columns of the form. */
  readonly isWide?: boolean
  readonly className?: string
}

/** One text of a form that keeps its entries in a draft. */
export function DraftField<Name extends string, Draft extends Readonly<Record<Name, string>>>({
  draft,
  onChange,
  name,
  label,
  hint,
  error,
  isRequired,
  isLatin,
  isWide,
  className = isWide ? 'col-span-full' : undefined,
  autoComplete = 'off',
  ...others
}: DraftFieldProps<Name, Draft>) {
  const t = useT()
  return (
    <Field
      label={t(label)}
      hint={hint && t(hint)}
      error={error ? t(error) : undefined}
      isRequired={isRequired}
      className={className}
    >
      {control => (
        <LocaleTextInput
          {...control}
          {...others}
          {...(isLatin && { dir: 'ltr', className: 'rtl:text-right' })}
          autoComplete={autoComplete}
          value={draft[name]}
          onChange={({ target: { value } }) =>
            onChange({ ...draft, [name]: isLatin ? toAsciiDigits(value) : value })
          }
        />
      )}
    </Field>
  )
}
