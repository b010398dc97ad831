import type { Label } from '#common/label.ts'
import { isolated } from '#common/unicode-text.ts'

const DETAIL = '{detail}'

/** What a service says, in both languages. `{detail}` is the place of a product's name or the like. */
export interface Message extends Label {
  /** The language of the text that is stored, logged and sent as `message`; English when absent. */
  readonly wording?: 'ar'
}

/** A detail that is itself a word has both languages. */
export type Detail = string | Label

/** Both languages of a message, with its detail in place. */
export function labelOf({ en, ar }: Message, detail: Detail = ''): Label {
  const words = typeof detail === 'string' ? { en: detail, ar: detail } : detail
  // isolated: the detail may be in Latin script
  return { en: en.split(DETAIL).join(words.en), ar: ar.split(DETAIL).join(isolated(words.ar)) }
}

/** The text by which others know the message, such as a log or a stored record. */
export function textOf(message: Message, detail: Detail = ''): string {
  const language = message.wording ?? 'en'
  return message[language].split(DETAIL).join(typeof detail === 'string' ? detail : detail[language])
}
