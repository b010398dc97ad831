interface Meaning {
  text: string
  entryCount: number
  /** Another text was typed instead, before its product was found. */
  isReplaced?: boolean
  found?: { readonly productId: string; readonly text: string }
}

const nothing = (): Meaning => ({ text: '', entryCount: 0 })

/** Knows that a text which is entered again, or spelled out further ("ric", then "rice"), still means one product. */
export function createSearchMeaning() {
  let typed = ''
  let latest = nothing()
  const isContinued = () => latest.text !== '' && typed.startsWith(latest.text)
  /** Once its product was found, another text means another one. */
  function forgetFound(): void {
    if (latest.found && !isContinued()) latest = nothing()
  }
  return {
    change(text: string): void {
      typed = text.trim()
      if (!latest.found && !isContinued()) latest.isReplaced = true
      forgetFound()
    },

    /** Call when the text is entered, or a product chosen from what it has found. */
    enter() {
      if (!isContinued()) latest = nothing()
      const meaning = latest
      const text = typed
      const earlierText = meaning.text
      const count = ++meaning.entryCount
      meaning.text = text
      return {
        earlierText,
        isTextLeft: () => typed === text,
        /** Whether another entry answers for this one, should it find nothing. "Tea bags" doesn't for "tea". */
        isRepeated: () =>
          meaning.found?.text === text ||
          (meaning.entryCount > count && (meaning.text === text || !meaning.isReplaced)),
        /** Returns whether an earlier entry has found the product already. */
        find(productId: string): boolean {
          const isFoundAgain = meaning.found?.productId === productId
          meaning.found = { productId, text }
          forgetFound()
          return isFoundAgain
        },
      }
    },
  }
}
