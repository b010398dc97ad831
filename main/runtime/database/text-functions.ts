import type { DatabaseSync } from 'node:sqlite'
import { plainText } from '#common/plain-text.ts'
import { arabicNameOf } from '#common/product-description.ts'
import { asOneWord, searchLines } from '#common/search-text.ts'

type Value = string | null

/** Makes names comparable in SQL. Only queries and migrations may use these: other programs don't know them. */
export function defineTextFunctions(connection: DatabaseSync): void {
  const define = (name: string, result: (...texts: Value[]) => Value) =>
    connection.function(name, { deterministic: true, varargs: true }, (...texts) =>
      result(...texts.map(text => (text === null ? null : String(text)))),
    )
  define('plain_text', text => plainText(text ?? ''))
  define('arabic_name', (nameAr = null, description = null) => arabicNameOf({ nameAr, description }))
  define('search_text', (sku, ...names) => {
    const lines = searchLines(sku ?? '', ...names)
    return [...lines, ...new Set(lines.flatMap(innerWords))].join('\n')
  })
  define('search_names', (sku, ...names) =>
    searchLines(sku ?? '', ...names)
      .map(asOneWord)
      .join('\n'),
  )
}

const BEHIND_A_SIGN = /(?<=[^\p{L}\p{N}\s])[\p{L}\p{N}]\S*/gu
const BEHIND_A_PREFIX = /(?<!\S)(?:و?بال|و?لل|و)(\p{L}{2}\S*)/gu

/** Words that begin inside another: "Cola" in "Coca-Cola", "زبدة" in "بالزبدة", "نعناع" in "ليمون ونعناع". */
const innerWords = (line: string): string[] => [
  ...Array.from(line.matchAll(BEHIND_A_SIGN), ([word]) => word),
  ...Array.from(line.matchAll(BEHIND_A_PREFIX), ([, word = '']) => word),
]
