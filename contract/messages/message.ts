import type { Label } from '#common/label.ts'

const DETAIL = '{detail}'

/** Puts a product's name or the like into a message that has a place for one. */
export const withDetail = (message: string, detail: string): string => message.split(DETAIL).join(detail)

/**
 * Both languages of a text that is one of the messages in either. A detail in an English text is carried over to the
 * Arabic; any other text stays as it is.
 */
export function labelAmong(messages: readonly Label[], text: string): Label {
  const exact = messages.find(({ en, ar }) => text === en || text === ar)
  if (exact) return exact
  for (const { en, ar } of messages) {
    const [before = '', after] = en.split(DETAIL)
    if (after === undefined || !text.startsWith(before) || !text.endsWith(after)) continue
    const detail = text.slice(before.length, text.length - after.length)
    // isolated: the detail may be in Latin script
    return { en: text, ar: withDetail(ar, `\u2068${detail}\u2069`) }
  }
  return { en: text, ar: text }
}
