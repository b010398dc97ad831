import { Input, type InputProps } from './input.tsx'
import { resolveTextDirection } from './text-direction.ts'

interface LocaleTextInputProps extends InputProps {
  readonly value: string
}

/** A text field whose direction follows the typed text; while empty, it follows the page. */
export const LocaleTextInput = ({
  value,
  dir = value.trim() ? resolveTextDirection(value) : undefined,
  ...others
}: LocaleTextInputProps) => <Input value={value} dir={dir} {...others} />
