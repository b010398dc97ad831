import type { AuditAction } from '#common/audit-actions.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { insertRow, type Tx } from '#main/runtime/index.ts'
import { storedUserId } from './system-user.ts'
import { auditLogs } from './tables.ts'

export interface Change {
  /** Null when nobody is known, as at a sign-in under a name that no account has. */
  readonly actor: Pick<AuthenticatedUser, 'id'> | null
  readonly action: AuditAction
  /** The kind of record, by its table's name. */
  readonly entity: string
  readonly entityId?: string
  readonly oldValue?: object
  readonly newValue?: object
  /** Extra context; stored, but not shown in the audit list. */
  readonly metadata?: object
}

/** Writes the audit record of a change, in the transaction that makes the change. */
export function recordChange(tx: Tx, change: Change): void {
  const { actor, action, entity, entityId = null } = change
  insertRow(tx, auditLogs, {
    actorUserId: actor && storedUserId(actor),
    action,
    entity,
    entityId,
    oldValueJson: json(change.oldValue),
    newValueJson: json(change.newValue),
    metadataJson: json(change.metadata),
  })
}

const json = (value: object | undefined): string | null => (value ? JSON.stringify(value) : null)
