import { sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { recordKeys } from './columns.ts'

export const appMetadata = sqliteTable('AppMetadata', {
  ...recordKeys(),
  schemaVersion: text().notNull(),
})

/** Small facts that a subsystem keeps under a dotted key, such as "auth.bootstrap.completed". */
export const appSettings = sqliteTable('AppSetting', {
  ...recordKeys(),
  key: text().notNull(),
  value: text().notNull(),
})
