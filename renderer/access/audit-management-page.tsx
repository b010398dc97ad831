/*
 * Lets a permitted user browse the audit log. Filter and page number are the state that shapes the
 * request; its answer feeds the record count, the table and the pager. Changing the filter goes
 * back to the first page, while turning pages leaves the filter alone. Clicking an entry keeps it
 * as the selected one, which opens the detail sheet until it is closed.
 */
import { ScrollText } from 'lucide-react'
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { AuditLogSummary } from '#contract/audit.ts'
import { settingsFields } from '#renderer/settings/settings-labels.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { ListCard, Page, PageHeader } from '#renderer/ui/page.tsx'
import { NO_PAGE, Pager } from '#renderer/ui/pager.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { TYPING_PAUSE_MS, useRequest } from '#renderer/ui/use-request.ts'
import { AuditDetailSheet } from './audit-detail-sheet.tsx'
import { type AuditFilter, openingFilter, queryOf } from './audit-filter.ts'
import { AuditFilterBar } from './audit-filter-bar.tsx'
import { formatPageLabel } from './audit-format.ts'
import { auditUi } from './audit-labels.ts'
import { AuditTable } from './audit-table.tsx'

interface AuditManagementPageProps {
  readonly actor: AuthenticatedUser
}

/**
 * The permission is checked outside AuditTrail so that its hooks, and with them the request, never
 * run for a user without "audit.read".
 */
export function AuditManagementPage({ actor }: AuditManagementPageProps) {
  const t = useT()
  return actor.permissions.includes('audit.read') ? (
    <AuditTrail />
  ) : (
    <p className="flex h-full items-center justify-center p-6 text-center text-quiet">
      {t(auditUi.noPermission)}
    </p>
  )
}

/** The audit log with filters and paging, newest first. */
function AuditTrail() {
  const t = useT()
  const direction = useDirection()
  // The function itself is passed, not its result, so React computes the opening dates once on
  // mounting and not on each render.
  const [filter, setFilter] = useState(openingFilter)
  const [page, setPage] = useState(1)
  // Holds the whole entry, not its id, so the sheet can stay open when the list behind it changes.
  const [selected, setSelected] = useState<AuditLogSummary>()

  // The list names each filter field and the page. A field added to AuditFilter has to be added
  // here as well as in queryOf.
  const request = useRequest(
    () => ipcClient.audit.list(queryOf(filter, page)),
    [filter.search, filter.category, filter.entity, filter.from, filter.to, page],
    TYPING_PAUSE_MS,
  )
  // Two page numbers are in play: "page" is the one asked for, "shownPage" the one the current
  // answer belongs to. The pager's text uses the latter, so it matches the rows on screen.
  const { total, pageSize, page: shownPage } = request.value ?? NO_PAGE
  // 51 entries at 25 a page make 3 pages; no entries still count as 1 page.
  const totalPages = Math.max(1, Math.ceil(total / pageSize))
  // Going back to page 1 matters: from page 4, a narrower filter with a single page of matches
  // would otherwise show nothing.
  const narrow = (part: Partial<AuditFilter>) => {
    setFilter({ ...filter, ...part })
    setPage(1)
  }
  // The notice for an empty list waits until the request has finished, so an earlier empty answer
  // is not shown as the result of a new filter.
  return (
    <Page>
      <PageHeader
        overline={t(settingsFields.administration)}
        icon={<ScrollText />}
        title={t(auditUi.title)}
        description={t(auditUi.description)}
      >
        <RefreshButton request={request} />
      </PageHeader>
      <AuditFilterBar filter={filter} total={total} onChange={narrow} />
      {request.error && <Alert>{request.error}</Alert>}
      <ListCard>
        <Loaded request={request} label={t(common.loading)}>
          {({ items }) => (
            <>
              <AuditTable entries={items} onOpen={setSelected} />
              {items.length === 0 && !request.isBusy && <EmptyState title={t(auditUi.noEntries)} />}
            </>
          )}
        </Loaded>
        <Pager
          text={formatPageLabel(shownPage, totalPages, direction)}
          page={page}
          total={total}
          pageSize={pageSize}
          isBusy={request.isBusy}
          onPageChange={setPage}
        />
      </ListCard>
      {selected && <AuditDetailSheet entry={selected} onClose={() => setSelected(undefined)} />}
    </Page>
  )
}
