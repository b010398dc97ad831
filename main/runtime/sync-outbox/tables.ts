import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { createdAt, recordKeys, updatedAt } from '../database/index.ts'

/** The outbox for the central server. Events are sent in `seq` order, not by time: clocks get set back. */
export const syncEvents = sqliteTable('SyncEvent', {
  ...recordKeys(),
  eventId: text().notNull(),
  entityType: text().notNull(),
  entityId: text().notNull(),
  operation: text().notNull(),
  payloadJson: text().notNull(),
  occurredAt: createdAt(),
  status: text({ enum: ['PENDING', 'SYNCING', 'SYNCED', 'FAILED'] })
    .notNull()
    .default('PENDING'),
  attemptCount: integer().notNull().default(0),
  nextRetryAt: createdAt(),
  lastAttemptAt: text(),
  syncedAt: text(),
  error: text(),
  createdAt: createdAt(),
  updatedAt: updatedAt(),
})
