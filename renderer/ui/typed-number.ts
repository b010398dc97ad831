import { toAsciiDigits } from '#common/unicode-text.ts'
import { normalizeDigits } from './decimal-text.ts'

const COMMAS_ONLY = /^-?\d+,[\d,]*$/

/**
 * Cleans a number field's text after each edit. A typed comma shows as the decimal point, but is remembered:
 * what is typed after it can make it a thousands mark, so typing 1,250 or 1,250.00 gives what pasting it gives.
 */
export function typedNumber() {
  /** The displayed text and the keys actually typed; set while the last separator is a comma. */
  let last: { readonly shown: string; readonly typed: string } | undefined

  function withCommas(edited: string): string {
    if (!last) return edited
    if (edited === last.shown.slice(0, -1)) return edited.replace('.', ',') // Backspace
    if (edited.slice(0, -1) !== last.shown) return edited
    const key = normalizeDigits(edited.slice(-1))
    // 1,500 shows as 1500, and one more 0 makes that 15000
    if (/\d/.test(key) && !last.shown.includes('.')) return edited
    return /[\d.]/.test(key) ? last.typed + edited.slice(-1) : last.typed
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
