import { randomUUIDv7 } from 'node:crypto'
import { integer, text } from 'drizzle-orm/sqlite-core'

// begins with its time, so new rows stand side by side in an index and a commit writes few pages
export const newId = (): string => randomUUIDv7()
export const isoNow = (): string => new Date().toISOString()

// Defaults are filled in when a query is built: a prepared insert has to bind these columns itself.

/** The two keys of every record: the order of insertion, and the name by which the rest knows it. */
export const recordKeys = () => ({
  seq: integer().primaryKey(),
  id: text().notNull().$defaultFn(newId),
})

export const createdAt = () => text().notNull().$defaultFn(isoNow)
export const updatedAt = () => text().notNull().$defaultFn(isoNow).$onUpdateFn(isoNow)
export const flag = () => integer({ mode: 'boolean' })
