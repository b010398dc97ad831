import type { SQL } from 'drizzle-orm'
import { auditLogs } from '#main/access/tables.ts'
import type { Reader } from '#main/runtime/index.ts'

/** The audit records that meet the condition, oldest first, as action, entity, its id and the new value. */
export const auditTrail = (db: Reader, condition: SQL) =>
  db
    .select()
    .from(auditLogs)
    .where(condition)
    .orderBy(auditLogs.seq)
    .all()
    .map(row => [row.action, row.entity, row.entityId, JSON.parse(row.newValueJson ?? 'null')])
