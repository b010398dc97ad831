import { Input, type InputProps } from './input.tsx'
import { resolveTextDirection } from './text-direction.ts'

interface LocaleTextInputProps extends InputProps {
  readonly value: string
}

/** A text field that turns with the language typed into it. Empty, it shows its example as the page is written. */
export const LocaleTextInput = ({
  value,
  dir = value.trim() ? resolveTextDirection(value) : undefined,
  ...others
}: LocaleTextInputProps) => <Input value={value} dir={dir} {...others} />
