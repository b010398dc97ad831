import { sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { recordKeys } from './columns.ts'

export const appMetadata = sqliteTable('AppMetadata', {
  ...recordKeys(),
  schemaVersion: text().notNull(),
})

/** Key-value store for the subsystems, with dotted keys such as "auth.bootstrap.completed". */
export const appSettings = sqliteTable('AppSetting', {
  ...recordKeys(),
  key: text().notNull(),
  value: text().notNull(),
})
