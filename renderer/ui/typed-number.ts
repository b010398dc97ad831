import { toAsciiDigits } from '#common/unicode-text.ts'
import { normalizeDigits } from './decimal-text.ts'

const COMMAS_ONLY = /^-?\d+,[\d,]*$/

/**
 * Cleans a number field's text after each edit. A typed comma shows as the decimal point, but is remembered:
 * a point typed after it makes it a thousands mark, so typing 1,250.00 gives what pasting it gives.
 */
export function typedNumber() {
  /** The displayed text and the keys actually typed; set while the last separator is a comma. */
  let last: { readonly shown: string; readonly typed: string } | undefined

  function withCommas(edited: string): string {
    if (!last) return edited
    if (edited === last.shown.slice(0, -1)) return edited.replace('.', ',') // Backspace
    if (edited.slice(0, -1) !== last.shown) return edited
    const key = edited.slice(-1)
    return /[\d.]/.test(normalizeDigits(key)) ? last.typed + key : last.typed
  }
  return {
    read(edited: string, clean: (text: string) => string): string {
      const typed = withCommas(edited)
      const shown = clean(typed)
      last = COMMAS_ONLY.test(toAsciiDigits(typed)) ? { shown, typed } : undefined
      return shown
    },
    /** Call on blur: from then on a typed comma counts as the decimal point that it shows as. */
    forget(): void {
      last = undefined
    },
  }
}
