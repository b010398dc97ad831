import { randomUUID } from 'node:crypto'
import { integer, text } from 'drizzle-orm/sqlite-core'

export const newId = (): string => randomUUID()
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
