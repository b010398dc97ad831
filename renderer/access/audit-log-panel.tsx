import { ipcClient } from '#bridge/ipc-client.ts'
import { common } from '#renderer/shell/common-labels.ts'
import { fill, useDirection, useT } from '#renderer/shell/language.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { DataTable, DataTableCell, DataTableHead, TableArea } from '#renderer/ui/data-table.tsx'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { Card, PageHeader } from '#renderer/ui/page.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import {
  formatAuditActionLabelLocalized,
  formatAuditEntityLabel,
  formatAuditTimestamp,
} from './audit-format.ts'
import { auditUi } from './audit-labels.ts'
import { users } from './users-labels.ts'

/** The latest entries of the trail, at a glance. */
export function AuditLogPanel() {
  const t = useT()
  const direction = useDirection()
  const request = useRequest(() => ipcClient.audit.list({ page: 1, pageSize: 50 }), [direction])
  const { value, error, isBusy } = request
  return (
    <>
      <PageHeader isSection overline={t(users.auditLog)} title={t(users.securityActivity)}>
        <span className="font-mono text-small text-quiet">
          {value ? fill(t(users.recordsCount), { count: value.total }) : isBusy && t(common.loading)}
        </span>
      </PageHeader>
      {error && <Alert>{error}</Alert>}
      <Card>
        <Loaded request={request} label={t(common.loading)} className="min-h-40">
          {({ items }) =>
            items.length === 0 ? (
              <EmptyState title={t(users.noAuditRecords)} />
            ) : (
              <TableArea className="max-h-96!">
                <DataTable minWidth={640}>
                  <thead>
                    <tr>
                      <DataTableHead kind="date">{t(auditUi.timestamp)}</DataTableHead>
                      <DataTableHead>{t(auditUi.actor)}</DataTableHead>
                      <DataTableHead>{t(auditUi.action)}</DataTableHead>
                      <DataTableHead>{t(auditUi.entity)}</DataTableHead>
                      <DataTableHead kind="code">{t(users.change)}</DataTableHead>
                    </tr>
                  </thead>
                  <tbody>
                    {items.map(({ id, createdAt, actorDisplayName, action, entity, newValue }) => (
                      <tr key={id}>
                        <DataTableCell kind="date">{formatAuditTimestamp(createdAt)}</DataTableCell>
                        <DataTableCell>{actorDisplayName ?? t(users.system)}</DataTableCell>
                        <DataTableCell className="font-mono text-small">
                          {formatAuditActionLabelLocalized(action, direction)}
                        </DataTableCell>
                        <DataTableCell>{formatAuditEntityLabel(entity, direction)}</DataTableCell>
                        <DataTableCell kind="code">
                          {Object.keys(newValue ?? {}).join(', ') || '—'}
                        </DataTableCell>
                      </tr>
                    ))}
                  </tbody>
                </DataTable>
              </TableArea>
            )
          }
        </Loaded>
      </Card>
    </>
  )
}
