import { sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { createdAt, recordKeys } from '../database/index.ts'

/** Requests that are answered and not carried out when they come again. The id is the request's key. */
export const answeredRequests = sqliteTable('AnsweredRequest', {
  ...recordKeys(),
  userId: text().notNull(),
  channel: text().notNull(),
  /** SHA-256 of the payload's JSON. */
  contentHash: text().notNull(),
  /** As JSON. */
  answer: text().notNull(),
  createdAt: createdAt(),
})
