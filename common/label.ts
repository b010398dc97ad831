/** The direction selects the language: "rtl" is Arabic. */
export type Direction = 'ltr' | 'rtl'
export type Label = { readonly en: string; readonly ar: string }

export const shellLabel = (label: Label, direction: Direction): string =>
  direction === 'rtl' ? label.ar : label.en
