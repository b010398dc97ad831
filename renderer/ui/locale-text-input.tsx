import { Input, type InputProps } from './input.tsx'
import { resolveTextDirection } from './text-direction.ts'

interface LocaleTextInputProps extends InputProps {
  readonly value: string
}

/** A text field that turns with the language typed into it. */
export const LocaleTextInput = ({
  value,
  dir = resolveTextDirection(value),
  ...others
}: LocaleTextInputProps) => <Input value={value} dir={dir} {...others} />
