import { sql } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import { isoNow, newId, type Tx } from '#main/runtime/index.ts'
import { storedUserId } from './system-user.ts'
import { auditLogs } from './tables.ts'

export interface Change {
  /** Null when nobody is known, as at a sign-in under a name that no account has. */
  readonly actor: Pick<AuthenticatedUser, 'id'> | null
  /** Area and verb, such as "sale.complete". */
  readonly action: string
  /** The kind of record, by its table's name. */
  readonly entity: string
  readonly entityId?: string
  readonly oldValue?: object
  readonly newValue?: object
  /** Circumstances; stored, but never listed. */
  readonly metadata?: object
}

/** Leaves the trace that every change owes, in the transaction that makes the change. */
export function recordChange(tx: Tx, change: Change): void {
  // plain SQL: sales, scans and imports come through here, and a built query takes twice as long
  tx.run(sql`INSERT INTO ${auditLogs} (
    "id", "actorUserId", "action", "entity", "entityId",
    "oldValueJson", "newValueJson", "metadataJson", "createdAt"
  ) VALUES (
    ${newId()}, ${change.actor && storedUserId(change.actor)}, ${change.action}, ${change.entity},
    ${change.entityId ?? null}, ${json(change.oldValue)}, ${json(change.newValue)},
    ${json(change.metadata)}, ${isoNow()}
  )`)
}

const json = (value: object | undefined): string | null => (value ? JSON.stringify(value) : null)
