const HALF_AN_EMOJI = /[\ud800-\udbff]$/

/** The text, with an ellipsis in place of what is too long. */
export const shortened = (text: string, maxLength: number): string =>
  text.length > maxLength ? `${text.slice(0, maxLength - 1).replace(HALF_AN_EMOJI, '')}…` : text
