import { rowMessageLabel } from '#contract/messages/product-import-messages.ts'
import { useDirection, useT } from '#renderer/ui/language.ts'

/** What the service says of a row. */
export function RowMessages({ messages }: { readonly messages: readonly string[] }) {
  const t = useT()
  const separator = useDirection() === 'rtl' ? '؛ ' : '; '
  return <bdi>{messages.map(message => t(rowMessageLabel(message))).join(separator)}</bdi>
}
