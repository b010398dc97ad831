// biome-ignore lint/suspicious/noControlCharactersInRegex: a scanner can type these into any field
const NOT_IN_XML = /[\x00-\x08\x0b\x0c\x0e-\x1f\ufffe\uffff\p{Surrogate}]/gu

/** The text as an XML reader will see it: without the characters that XML can't hold, and with plain line feeds. */
export const xmlText = (text: string | null | undefined): string =>
  (text ?? '').replace(NOT_IN_XML, '').replace(/\r\n?/g, '\n')

/** The first text that isn't blank, trimmed; empty when all are. */
export const firstFilled = (...texts: readonly (string | null | undefined)[]): string =>
  texts.map(text => xmlText(text).trim()).find(Boolean) ?? ''
