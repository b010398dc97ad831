import { plainText } from './plain-text.ts'

/** The article of a whole word: "الأرز" is looked for as "أرز", and "والنعناع" as "ونعناع". */
const ARTICLE = /(?<=(?<!\S)و?)ال(?=\p{L}{2})/gu

const withoutArticles = (plain: string): string => plain.replace(ARTICLE, '')

/** The lines in which a product's search looks: its names and its SKU, also without their articles. */
export function searchLines(sku: string, ...names: readonly (string | null)[]): string[] {
  const lines = [...names, sku].map(text => plainText(text ?? ''))
  return [...new Set([...lines, ...lines.map(withoutArticles)])].filter(line => line !== '')
}

/** What is looked for in them. */
export const searchTerm = (typed: string): string => withoutArticles(plainText(typed))

/** So that the index of words finds a whole name, or its beginning. */
export const asOneWord = (plain: string): string => plain.replaceAll(' ', '_')
