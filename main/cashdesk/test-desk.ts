import { inArray } from 'drizzle-orm'
import { auditLogs } from '#main/access/tables.ts'
import { type Db, syncEvents } from '#main/runtime/index.ts'

/** The cash desk's audit records and outbox events, oldest first. */
export const deskTrail = (db: Db) => ({
  audit: db
    .select()
    .from(auditLogs)
    .where(inArray(auditLogs.entity, ['Shift', 'ShiftSettings', 'CashSession']))
    .orderBy(auditLogs.seq)
    .all()
    .map(({ action, entityId, newValueJson }) => [action, entityId, JSON.parse(newValueJson ?? 'null')]),
  events: db
    .select()
    .from(syncEvents)
    .where(inArray(syncEvents.entityType, ['shift', 'cash_session', 'cash_transaction']))
    .orderBy(syncEvents.seq)
    .all()
    .map(event => [`${event.entityType} ${event.operation}`, event.entityId, JSON.parse(event.payloadJson)]),
})
