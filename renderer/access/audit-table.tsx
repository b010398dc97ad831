/*
 * Lays out audit entries as table rows, newest or not, in the order they are handed in. Each cell
 * is worked out from its entry by the formatters in audit-format, and opening an entry is passed
 * up to the parent. The component keeps no state.
 */
import type { AuditLogSummary } from '#contract/audit.ts'
import { CutId } from '#renderer/ui/cut-text.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { RecordTable } from '#renderer/ui/record-table.tsx'
import {
  auditFieldLabel,
  formatAuditActionLabelLocalized,
  formatAuditEntityLabel,
  formatAuditTimestamp,
} from './audit-format.ts'
import { auditUi } from './audit-labels.ts'

interface AuditTableProps {
  readonly entries: readonly AuditLogSummary[]
  readonly onOpen: (entry: AuditLogSummary) => void
}

export function AuditTable({ entries, onOpen }: AuditTableProps) {
  const t = useT()
  const direction = useDirection()
  // Arabic has its own comma, so the list of fields is joined with that one from right to left.
  const separator = direction === 'rtl' ? '، ' : ', '
  // Names the changed fields. The old values step in only when there are no new ones at all, as
  // for a removed record; an empty object of new values does not fall back and gives the dash.
  const changeOf = ({ newValue, oldValue }: AuditLogSummary) =>
    Object.keys(newValue ?? oldValue ?? {})
      .map(key => auditFieldLabel(key, t))
      .join(separator) || '—'
  return (
    <RecordTable
      minWidth={760}
      rows={entries}
      columns={[
        {
          title: t(auditUi.timestamp),
          kind: 'date',
          cell: ({ createdAt }) => formatAuditTimestamp(createdAt),
        },
        {
          title: t(auditUi.actor),
          className: 'font-medium wrap-anywhere',
          cell: ({ actorDisplayName }) => actorDisplayName ?? t(auditUi.system),
        },
        {
          title: t(auditUi.action),
          onOpen,
          // Shows the stored key above its label, so an entry can be matched to the exact action
          // whatever the language.
          cell: ({ action }) => (
            <>
              <span className="block font-mono text-small">{action}</span>
              <span className="block text-small text-quiet">
                {formatAuditActionLabelLocalized(action, direction)}
              </span>
            </>
          ),
        },
        { title: t(auditUi.entity), cell: ({ entity }) => formatAuditEntityLabel(entity, direction) },
        {
          title: t(auditUi.entityId),
          kind: 'code',
          // Both null and an empty id give the dash.
          cell: ({ entityId }) => (entityId ? <CutId>{entityId}</CutId> : '—'),
        },
        { title: t(auditUi.change), kind: 'code', className: 'font-sans', cell: changeOf },
      ]}
    />
  )
}
