import type { AuditLogSummary } from '#contract/audit.ts'
import { useDirection, useT } from '#renderer/shell/language.ts'
import { DataTable, DataTableCell, DataTableHead, RowButton, TableArea } from '#renderer/ui/data-table.tsx'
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
  const separator = direction === 'rtl' ? '، ' : ', '
  const changeOf = ({ newValue, oldValue }: AuditLogSummary) =>
    Object.keys(newValue ?? oldValue ?? {})
      .map(key => auditFieldLabel(key, t))
      .join(separator) || '—'
  return (
    <TableArea>
      <DataTable minWidth={760}>
        <thead>
          <tr>
            <DataTableHead kind="date">{t(auditUi.timestamp)}</DataTableHead>
            <DataTableHead>{t(auditUi.actor)}</DataTableHead>
            <DataTableHead>{t(auditUi.action)}</DataTableHead>
            <DataTableHead>{t(auditUi.entity)}</DataTableHead>
            <DataTableHead kind="code">{t(auditUi.entityId)}</DataTableHead>
            <DataTableHead kind="code">{t(auditUi.change)}</DataTableHead>
          </tr>
        </thead>
        <tbody>
          {entries.map(entry => (
            <tr key={entry.id} className="relative hover:bg-surface">
              <DataTableCell kind="date">{formatAuditTimestamp(entry.createdAt)}</DataTableCell>
              <DataTableCell className="font-medium whitespace-nowrap">
                {entry.actorDisplayName ?? t(auditUi.system)}
              </DataTableCell>
              <DataTableCell>
                <RowButton onClick={() => onOpen(entry)}>
                  <span className="block font-mono text-small">{entry.action}</span>
                  <span className="block text-small text-quiet">
                    {formatAuditActionLabelLocalized(entry.action, direction)}
                  </span>
                </RowButton>
              </DataTableCell>
              <DataTableCell>{formatAuditEntityLabel(entry.entity, direction)}</DataTableCell>
              <DataTableCell kind="code">
                <span className="inline-block max-w-20 truncate align-bottom">{entry.entityId ?? '—'}</span>
              </DataTableCell>
              <DataTableCell kind="code" className="font-sans">
                {changeOf(entry)}
              </DataTableCell>
            </tr>
          ))}
        </tbody>
      </DataTable>
    </TableArea>
  )
}
