import { importMessageAr } from '#contract/product-import-messages.ts'
import { useDirection } from '#renderer/ui/language.ts'

/** What the service says of a row. It words this in English only. */
export function RowMessages({ messages }: { readonly messages: readonly string[] }) {
  if (useDirection() === 'ltr') return <bdi>{messages.join('; ')}</bdi>
  return <bdi>{messages.map(message => importMessageAr(message) ?? message).join('؛ ')}</bdi>
}
