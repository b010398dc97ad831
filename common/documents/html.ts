/** Leaves the apostrophe, so every attribute value must stand in double quotes. */
const escapeHtml = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('"', '&quot;')

/** Markup that is safe to put into a page. Only this file makes it, so a plain text can't pass for it. */
class Html {
  readonly #markup: string
  constructor(markup: string) {
    this.#markup = markup
  }
  toString(): string {
    return this.#markup
  }
}

export type { Html }

/** False, null and undefined write nothing, so that `phone && html`…`` leaves a line out. */
export type Content = Html | string | number | false | null | undefined | readonly Content[]

/** `join` would copy a logo of 2 MB again for each template around it. */
const concatenate = (texts: readonly string[]): string => texts.reduce((whole, text) => whole + text, '')

function write(content: Content): string {
  if (content instanceof Html) return content.toString()
  if (content === false || content === null || content === undefined) return ''
  return typeof content === 'object' ? concatenate(content.map(write)) : escapeHtml(String(content))
}

/** A template whose values are escaped, except those that were made by `html` themselves. */
export const html = (pieces: TemplateStringsArray, ...values: readonly Content[]): Html =>
  new Html(concatenate(pieces.map((piece, index) => piece + write(values[index]))))

/** For our own style sheets; never for a text that somebody typed. */
export const trustedHtml = (markup: string): Html => new Html(markup)

/** The parts that aren't empty, with the separator between them; undefined when there are none. */
export function joinPresent(parts: readonly Content[], separator: Content): Html | undefined {
  const present = parts.map(write).filter(part => part !== '')
  return present.length > 0 ? new Html(present.join(write(separator))) : undefined
}
