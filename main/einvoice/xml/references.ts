const ENTITIES = new Map([
  ['&amp;', '&'],
  ['&lt;', '<'],
  ['&gt;', '>'],
  ['&quot;', '"'],
  ['&apos;', "'"],
])

// biome-ignore lint/suspicious/noControlCharactersInRegex: these are the characters that XML has no room for
const FORBIDDEN = /[\x00-\x08\x0b\x0c\x0e-\x1f\ufffe\uffff]/

export function assertXmlCharacters(text: string): void {
  const forbidden = FORBIDDEN.exec(text)?.[0].charCodeAt(0)
  if (forbidden !== undefined)
    throw new SyntaxError(
      `character U+${forbidden.toString(16).toUpperCase().padStart(4, '0')} is not allowed`,
    )
  if (!text.isWellFormed()) throw new SyntaxError('half of a surrogate pair is not allowed')
}

/** The text with its entity and character references replaced by what they stand for. */
export const resolveReferences = (text: string): string =>
  text.includes('&') ? text.replace(/&[#\w]*;?/g, resolveReference) : text

function resolveReference(reference: string): string {
  const entity = ENTITIES.get(reference)
  if (entity) return entity
  const digits = /^&#(\d+|x[\da-fA-F]+);$/.exec(reference)?.[1]
  const code = Number(`0${digits}`)
  if (!(code <= 0x10ffff)) throw new SyntaxError(`unknown reference ${reference.slice(0, 20)}`)
  const character = String.fromCodePoint(code)
  assertXmlCharacters(character)
  return character
}
