import type { DatabaseSync } from 'node:sqlite'
import { plainText } from '#common/plain-text.ts'

/** Makes names comparable in SQL. Only queries and migrations may use these: other programs don't know them. */
export function defineTextFunctions(connection: DatabaseSync): void {
  const sameEachTime = { deterministic: true }
  connection.function('plain_text', sameEachTime, text => plainText(String(text ?? '')))
  connection.function('search_text', { ...sameEachTime, varargs: true }, (...texts) =>
    searchText(texts.map(text => plainText(String(text ?? '')))),
  )
}

/**
 * The names and the code of something that is searched among tens of thousands. A blank stands before each word, so that
 * the beginning of a word can be told from its middle; "\n" before and behind each name; "\t" behind the code.
 */
function searchText([code, ...names]: readonly string[]): string {
  const given = names.filter(name => name !== '')
  return `${[...given, code].map(text => `\n ${text}`).join('')}\t${given.flatMap(innerWords).join('')}`
}

const BEHIND_A_SIGN = /(?<=[^\p{L}\p{N}\s])[\p{L}\p{N}]\S*/gu
const BEHIND_THE_ARTICLE = /(?<!\S)(?:و?ب?ال|و?لل|و)(\p{L}{2}\S*)/gu

/** Words that begin inside another: "Cola" in "Coca-Cola", "برتقال" in "عصير البرتقال", "نعناع" in "ليمون ونعناع". */
const innerWords = (name: string): string[] =>
  [
    ...Array.from(name.matchAll(BEHIND_A_SIGN), ([word]) => word),
    ...Array.from(name.matchAll(BEHIND_THE_ARTICLE), ([, word]) => word),
  ].map(word => ` ${word}`)
