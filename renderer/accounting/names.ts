import type { EntrySource } from '#contract/accounting-results.ts'
import { type Label, labelIn } from '#renderer/ui/language.ts'
import { monthNames } from '#renderer/ui/month-names.ts'
import { checkNames, entryBeginnings, entrySources } from './accounting-labels.ts'

export type Translate = (label: Label) => string

interface Named {
  readonly nameAr: string
  readonly nameEn: string
}

export const accountName = ({ nameAr, nameEn }: Named, t: Translate): string => t({ ar: nameAr, en: nameEn })

/** `1100 — Cash` */
export const codeAndName = (account: Named & { readonly code: string }, t: Translate): string =>
  `${account.code} — ${accountName(account, t)}`

/** Of a cost centre, whose name is the same in both languages. */
export const centerText = ({ code, name }: { readonly code: string; readonly name: string }): string =>
  `${code} — ${name}`

/** The stored word where this version has no label for it. */
const wordOf = (table: Readonly<Record<string, Label>>, word: string, t: Translate): string => {
  const label = labelIn(table, word)
  return label ? t(label) : word
}
export const sourceName = (sourceType: string, t: Translate): string => wordOf(entrySources, sourceType, t)
export const checkName = (check: string, t: Translate): string => wordOf(checkNames, check, t)

interface EntryText {
  readonly sourceType: EntrySource
  readonly description: string
}

/** What an entry says. Of an automatic one, only names, numbers and reasons stay as they are stored. */
export function entryText({ sourceType, description }: EntryText, t: Translate): string {
  if (sourceType === 'manual') return description
  const beginnings = [...(entryBeginnings[sourceType] ?? []), entrySources[sourceType]]
  const beginning = beginnings.find(({ en }) => description.startsWith(en))
  return beginning ? t(beginning) + description.slice(beginning.en.length) : description
}

/** For a choice of months. */
export const monthOptions = (t: Translate) =>
  monthNames.map((name, index) => ({ value: String(index + 1), text: `${index + 1} — ${t(name)}` }))

/** January is 1. */
export function monthName(month: number, t: Translate): string {
  const label = monthNames[month - 1]
  return label ? t(label) : String(month)
}
