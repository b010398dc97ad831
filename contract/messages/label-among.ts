import type { Label } from '#common/label.ts'
import { labelOf, type Message } from './message.ts'

/**
 * Both languages of a text that was stored or answered as a sentence, if it is one of the messages; any other stays
 * as it is. A refusal needs none of this: it brings both.
 */
export function labelAmong(messages: readonly Message[], text: string): Label {
  const exact = messages.find(({ en, ar }) => text === en || text === ar)
  if (exact) return exact
  for (const message of messages) {
    const [before = '', after] = message.en.split('{detail}')
    if (after === undefined || !text.startsWith(before) || !text.endsWith(after)) continue
    return labelOf(message, text.slice(before.length, text.length - after.length))
  }
  return { en: text, ar: text }
}
