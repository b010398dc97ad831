/** The direction of a text by its script, whatever the language of the screen. */
export function resolveTextDirection(text: string | null | undefined): 'auto' | 'rtl' | 'ltr' {
  if (!text?.trim()) return 'auto'
  return /\p{Script=Arabic}/u.test(text) ? 'rtl' : 'ltr'
}
