/*
 * Lays out the search field, the status filter, the table with its pager and the opened record
 * around the state in useMonitor. Input goes to the hook through narrow, showPage, open or resend;
 * a changed query loads the list again, and the result is drawn here. A new search or filter
 * starts again at page 1. The opened record does not depend on the list, so it stays open when its
 * row is no longer on the page.
 */
import { FileSearch, RefreshCw } from 'lucide-react'
import { ZATCA_MONITOR_FILTERS } from '#contract/zatca-monitor.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { ChoiceButtons } from '#renderer/ui/choice-buttons.tsx'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { IconButton } from '#renderer/ui/icon-button.tsx'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { Card, PageHeader } from '#renderer/ui/page.tsx'
import { Pager } from '#renderer/ui/pager.tsx'
import { SearchField } from '#renderer/ui/search-field.tsx'
import { OutcomeLine } from '../outcome-line.tsx'
import type { TabProps } from '../portal-status.ts'
import { MonitorDetail } from './monitor-detail.tsx'
import { MonitorTable } from './monitor-table.tsx'
import { FILTERS } from './monitor-texts.ts'
import { useMonitor } from './use-monitor.ts'

/** Every e-invoice with what the tax authority made of it. */
export function ZatcaMonitorPanel({ onRecount }: Pick<TabProps, 'onRecount'>) {
  // The hook calls onRecount along with each refresh and after a resend, so that the portal's own
  // counts follow the list.
  const monitor = useMonitor(onRecount)
  // MonitorDetail is keyed by `detailKey`: a click on a row mounts a new one, which takes the
  // focus and scrolls into view, while the reload after a resend keeps the mounted one and leaves
  // the focus alone.
  const { query, list, detail, outcome, error } = monitor
  // Zero until the first answer, so no pager shows on page 1. With 60 rows and 25 to a page, the
  // pager reads '1 / 3'. It also stays on any page after the first, even if the total has dropped
  // to one page, or there would be no way back.
  const total = list.value?.total ?? 0
  return (
    <div className="flex flex-col gap-3">
      <PageHeader isSection title="متابعة الفواتير لدى الهيئة">
        <SearchField
          label="بحث برقم الفاتورة"
          className="w-56"
          value={query.search}
          onValueChange={search => monitor.narrow({ search })}
        />
        <IconButton label="تحديث" onClick={monitor.refresh}>
          <RefreshCw className={list.isBusy ? 'animate-spin' : ''} />
        </IconButton>
      </PageHeader>
      <div className="flex overflow-x-auto">
        <ChoiceButtons
          label="الحالة"
          className="text-small tabular-nums"
          options={ZATCA_MONITOR_FILTERS.map(value => ({
            value,
            text: `${FILTERS[value]} (${list.value?.counts[value] ?? 0})`,
          }))}
          value={query.filter}
          onValueChange={filter => monitor.narrow({ filter })}
        />
      </div>
      {/* sticky: the resend button is below the table, and its answer must be seen from there */}
      <div className="sticky top-2 z-20 flex flex-col gap-2 empty:hidden">
        {error && <Alert>{error}</Alert>}
        {outcome && <OutcomeLine {...outcome} />}
      </div>
      <Card className="overflow-hidden">
        <Loaded request={list} label="…" className={list.value ? undefined : 'min-h-40'}>
          {({ rows }) =>
            rows.length > 0 ? (
              <MonitorTable rows={rows} onOpen={monitor.open} />
            ) : (
              <EmptyState
                icon={<FileSearch />}
                title="لا توجد فواتير في هذا التصنيف."
                isNarrowed={query.search !== ''}
              />
            )
          }
        </Loaded>
        {(total > query.pageSize || query.page > 1) && (
          <Pager
            text={`${query.page} / ${Math.max(1, Math.ceil(total / query.pageSize))}`}
            page={query.page}
            total={total}
            pageSize={query.pageSize}
            isBusy={list.isBusy}
            onPageChange={monitor.showPage}
          />
        )}
      </Card>
      {detail && (
        <MonitorDetail
          key={monitor.detailKey}
          detail={detail}
          isResending={monitor.isResending}
          onResend={() => monitor.resend(detail.id)}
          onClose={monitor.close}
        />
      )}
    </div>
  )
}
