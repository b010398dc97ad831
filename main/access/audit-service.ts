/*
 * Answers a query for the audit trail with one page of records and the total of all matches. Each
 * record's old and new values are parsed and redacted before they leave.
 */
import type { AuditListQuery, AuditListResult, AuditLogSummary } from '#contract/audit.ts'
import type { Reader } from '#main/runtime/index.ts'
import { type AuditLogWithActor, AuditRepository } from './audit-repository.ts'
import { parseObject, redactAuditValue } from './redact-audit.ts'

export class AuditService {
  readonly #audit: AuditRepository

  constructor(db: Reader) {
    this.#audit = new AuditRepository(db)
  }

  /**
   * The same query goes to both reads, so a page past the end has no items but still the full
   * total.
   */
  list(query: AuditListQuery): AuditListResult {
    const { page, pageSize } = query
    return {
      items: this.#audit.listFiltered(query).map(mapAuditLog),
      total: this.#audit.countFiltered(query),
      page,
      pageSize,
    }
  }
}

/** Secrets are stored as they were written, and redacted here on reading. */
const mapAuditLog = (log: AuditLogWithActor): AuditLogSummary => ({
  id: log.id,
  actorDisplayName: log.actorDisplayName,
  action: log.action,
  entity: log.entity,
  entityId: log.entityId,
  oldValue: redactAuditValue(parseObject(log.oldValueJson)),
  newValue: redactAuditValue(parseObject(log.newValueJson)),
  createdAt: log.createdAt,
})
