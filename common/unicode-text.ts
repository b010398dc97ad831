/** The one form in which a text is stored and compared, however it was typed. */
export const normalizeUnicodeText = (text: string | null | undefined): string =>
  (text ?? '').normalize('NFC').trim()

/** Arabic and Persian digits as 0 to 9: the last four bits of these characters are their value. */
export const toAsciiDigits = (text: string): string =>
  text.replace(/[\u0660-\u0669\u06f0-\u06f9]/g, digit => String(digit.charCodeAt(0) & 15))

/** As normalizeUnicodeText; nothing in place of an empty text. */
export const normalizeOptionalUnicodeText = (text: string | null | undefined): string | undefined =>
  normalizeUnicodeText(text) || undefined

/** Keeps its own direction in an Arabic line, which would reorder the parts of a name in Latin letters, a number or a date. */
export const isolated = (text: string): string => `\u2068${text}\u2069`
