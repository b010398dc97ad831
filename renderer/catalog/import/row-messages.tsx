import { type Label, useDirection, useT } from '#renderer/ui/language.ts'

interface RowMessagesProps {
  readonly labels?: readonly Label[]
  /** Shown where there are no labels. */
  readonly message: string
}

/** What the service says of a row. */
export function RowMessages({ labels, message }: RowMessagesProps) {
  const t = useT()
  const separator = useDirection() === 'rtl' ? '؛ ' : '; '
  return <bdi>{labels?.map(t).join(separator) ?? message}</bdi>
}
