/** The one form in which a text is stored and compared, however it was typed. */
export const normalizeUnicodeText = (text: string | null | undefined): string =>
  (text ?? '').normalize('NFC').trim()

/** As above; nothing in place of an empty text. */
export const normalizeOptionalUnicodeText = (text: string | null | undefined): string | undefined =>
  normalizeUnicodeText(text) || undefined
