/** The direction selects the language: "rtl" is Arabic. */
export type Direction = 'ltr' | 'rtl'
export type Label = { readonly en: string; readonly ar: string }

export const shellLabel = (label: Label, direction: Direction): string =>
  direction === 'rtl' ? label.ar : label.en

/** Looks up own keys only, so that "constructor" and the like have no label. */
export const labelIn = (table: Readonly<Record<string, Label>>, word: string): Label | undefined =>
  Object.hasOwn(table, word) ? table[word] : undefined
