import { type SQL, sql } from 'drizzle-orm'

/** What "ProductWord" is asked, in the language of SQLite's FTS5. */
export type WordQuery = string

type Column = 'text' | 'names' | '{text barcodes}'

const quoted = (word: string): string => `"${word.replaceAll('"', '""')}"`

export const equals = (column: Column, word: string): WordQuery => `(${column} : ${quoted(word)})`
export const begins = (column: Column, word: string): WordQuery => `(${column} : ${quoted(word)} *)`
export const allOf = (...queries: WordQuery[]): WordQuery => `(${queries.join(' AND ')})`
export const without = (query: WordQuery, excluded: WordQuery): WordQuery => `(${query} NOT ${excluded})`

export const isFound = (query: WordQuery): SQL => sql`"ProductWord" MATCH ${query}`
/** CROSS JOIN keeps SQLite from asking the index again for each product. */
export const FROM_FOUND = sql`FROM "ProductWord" CROSS JOIN "Product" ON "Product"."seq" = "ProductWord"."rowid"`
