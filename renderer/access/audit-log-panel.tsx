/*
 * Shows a short list of audit entries as a section within another page. One request supplies both
 * the total in the heading and the rows of the table. Errors appear above the card, while the card
 * itself handles loading and the empty list. Filtering, paging and the detail view belong to the
 * audit page, not to this panel.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { fill, useDirection, useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { Card, PageHeader } from '#renderer/ui/page.tsx'
import { RecordTable } from '#renderer/ui/record-table.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import {
  formatAuditActionLabelLocalized,
  formatAuditEntityLabel,
  formatAuditTimestamp,
} from './audit-format.ts'
import { auditUi } from './audit-labels.ts'
import { users } from './users-labels.ts'

/** The latest audit entries, without filters or paging. */
export function AuditLogPanel() {
  const t = useT()
  const direction = useDirection()
  // Asks for page 1 with 50 entries whatever the total, so with 120 entries the other 70 cannot be
  // reached from here.
  const request = useRequest(() => ipcClient.audit.list({ page: 1, pageSize: 50 }), [direction])
  const { value, error, isBusy } = request
  // The heading counts all recorded entries, which can be more than the rows below. Before there
  // is a value it reads as loading while the request runs; if that request fails, the count stays
  // blank and the alert explains why.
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
              <RecordTable
                className="max-h-96!"
                minWidth={640}
                rows={items}
                columns={[
                  {
                    title: t(auditUi.timestamp),
                    kind: 'date',
                    cell: ({ createdAt }) => formatAuditTimestamp(createdAt),
                  },
                  {
                    title: t(auditUi.actor),
                    // Entries without an actor's name are credited to the system.
                    cell: ({ actorDisplayName }) => actorDisplayName ?? t(users.system),
                  },
                  {
                    title: t(auditUi.action),
                    className: 'font-mono text-small',
                    cell: ({ action }) => formatAuditActionLabelLocalized(action, direction),
                  },
                  {
                    title: t(auditUi.entity),
                    cell: ({ entity }) => formatAuditEntityLabel(entity, direction),
                  },
                  {
                    title: t(users.change),
                    kind: 'code',
                    // Lists the raw names of the new values: { price: 5, name: 'Tea' } reads
                    // "price, name". With no new values, or an empty object, the joined text is
                    // empty and the dash takes its place.
                    cell: ({ newValue }) => Object.keys(newValue ?? {}).join(', ') || '—',
                  },
                ]}
              />
            )
          }
        </Loaded>
      </Card>
    </>
  )
}
