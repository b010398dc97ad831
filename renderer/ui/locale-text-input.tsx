import { Input, type InputProps } from './input.tsx'
import { resolveTextDirection } from './text-direction.ts'

interface LocaleTextInputProps extends InputProps {
  readonly value: string
}

/** A text field that turns with the language typed into it; while empty, it is written as the page is. */
export const LocaleTextInput = ({
  value,
  dir = value.trim() ? resolveTextDirection(value) : undefined,
  ...others
}: LocaleTextInputProps) => <Input value={value} dir={dir} {...others} />
