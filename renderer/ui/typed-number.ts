import { toAsciiDigits } from '#common/unicode-text.ts'

export interface EditedText {
  readonly text: string
  readonly caret: number
}

interface Typed {
  readonly shown: string
  /** The keys behind it, for as long as their last separator is a comma. */
  readonly keys: string
}

const COMMAS_ONLY = /^-?\d+,[\d,]*$/

/**
 * Tidies a number field's text after each edit. A typed comma shows as the decimal point, but is remembered: what
 * is typed after it can make it a thousands mark, so typing 1,250 or 1,250.00 gives what pasting it gives.
 */
export function typedNumber(clean: (text: string) => string) {
  /** What each key typed at the end has led to, so that Backspace takes it back: 1,50 and a 0 too many shows 1500. */
  let history: Typed[] = []

  function keysOf(text: string): string {
    const last = history.at(-1)
    if (!last) return text
    // 1,500 shows as 1500, and one more 0 makes that 15000
    const isSettled = /\d$/.test(text) && !last.shown.includes('.')
    return isSettled ? text : last.keys + text.slice(-1)
  }
  return {
    edit(edited: EditedText): EditedText {
      const text = toAsciiDigits(edited.text).replaceAll('\u060c', ',')
      const last = history.at(-1)
      if (text === last?.shown) return { ...edited, text }
      const isAtEnd = edited.caret === text.length
      if (last && isAtEnd && text === last.shown.slice(0, -1)) {
        history.pop()
        const before = history.at(-1)
        if (before) return atEnd(before.shown)
      } else if (!isAtEnd || text.slice(0, -1) !== last?.shown) history = []
      const keys = keysOf(text)
      const shown = clean(keys)
      // a stray key changes nothing, and isn't remembered
      if (shown !== last?.shown || !history.length)
        history.push({ shown, keys: COMMAS_ONLY.test(keys) ? keys : shown })
      return isAtEnd ? atEnd(shown) : { text: shown, caret: caretIn(shown, text.slice(0, edited.caret)) }
    },
    /** Call when the caret leaves the end: from then on a typed comma counts as what it shows as. */
    forget(): void {
      history = []
    },
  }
}

const atEnd = (text: string): EditedText => ({ text, caret: text.length })

/** The place in the tidied text behind the same digits, and behind a separator that was typed as the last key. */
function caretIn(shown: string, before: string): number {
  const digits = before.replace(/\D/g, '').length
  const sign = before.startsWith('-') ? '-?' : ''
  const point = /[.,\u066b]$/.test(before) ? '\\.?' : ''
  return new RegExp(`^${sign}(?:\\.?\\d){0,${digits}}${point}`).exec(shown)?.[0].length ?? 0
}
