import { type Label, useDirection, useT } from '#renderer/ui/language.ts'

interface RowMessagesProps {
  readonly labels?: readonly Label[]
  /** Shown where there are no labels. */
  readonly message: string
}

/** What the service says of a row. */
export function RowMessages({ labels, message }: RowMessagesProps) {
  const t = useT()
  const direction = useDirection()
  if (!labels) return <bdi>{message}</bdi>
  return labels.map(t).join(direction === 'rtl' ? '؛ ' : '; ')
}
