import { randomUUIDv7 } from 'node:crypto'
import type { DatabaseSync } from 'node:sqlite'
import { type SQL, sql } from 'drizzle-orm'
import { integer, text } from 'drizzle-orm/sqlite-core'
import { isoNow } from '../time/clock.ts'

// UUIDv7 is ordered by time, so new rows are adjacent in an index and a commit writes few pages
export const newId = (): string => randomUUIDv7()

/** Defaults are SQL functions, so that a prepared query gets a new id and the current time at every run. */
export function defineColumnFunctions(connection: DatabaseSync): void {
  connection.function('new_id', () => newId())
  connection.function('iso_now', () => isoNow())
}
const NEW_ID = (): SQL => sql`new_id()`
const NOW = (): SQL => sql`iso_now()`

/** The two keys of every record: `seq` is the order of insertion, `id` what other rows and requests refer to. */
export const recordKeys = () => ({
  seq: integer().primaryKey(),
  id: text().notNull().$defaultFn(NEW_ID),
})

/** A time that defaults to the moment of insertion. */
export const createdAt = () => text().notNull().$defaultFn(NOW)
export const updatedAt = () => text().notNull().$defaultFn(NOW).$onUpdateFn(NOW)
export const flag = () => integer({ mode: 'boolean' })
