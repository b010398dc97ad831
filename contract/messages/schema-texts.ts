import type { Label } from '#common/label.ts'
import { type Detail, labelOf, type Message, textOf } from './message.ts'

const labels = new Map<string, Label>()

/** The text of a schema's rule. A schema can only hold a string, by which `schemaLabel` finds its record again. */
export function schemaText(message: Message, detail?: Detail): string {
  const text = textOf(message, detail)
  labels.set(text, labelOf(message, detail))
  return text
}

/** Both languages of what a schema says; a text of the schema library itself has only its own. */
export const schemaLabel = (text: string): Label => labels.get(text) ?? { en: text, ar: text }
