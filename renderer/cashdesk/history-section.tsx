/*
 * Draws the history part of a desk page: a status filter, a table of rows, and a dialog while the
 * desk holds a fetched record. The component keeps no state of its own; filter, rows and record
 * all live in the desk it is given. Choosing a filter calls setFilter, and the desk's request
 * depends on that value, so a new list is loaded. The button of a row asks the desk for that
 * record, and closing the dialog clears it again.
 */
import { Eye } from 'lucide-react'
import type { ReactNode } from 'react'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { IconButton } from '#renderer/ui/icon-button.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { Card, PageHeader } from '#renderer/ui/page.tsx'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { Select } from '#renderer/ui/select.tsx'
import type { DeskPage } from './use-desk-page.ts'

interface HistorySectionProps<Row> {
  /**
   * Status and report stay unknown because only the history is read here, which lets the desk of
   * either page fit.
   */
  readonly desk: DeskPage<unknown, unknown, Row>
  readonly labels: Readonly<Record<'title' | 'all' | 'none' | 'details', Label>>
  readonly columns: readonly Column<Row>[]
  /** The content of a row's dialog. */
  readonly details: (row: Row) => ReactNode
}

/** The latest shifts or cash sessions, each with a button for its details. */
export function HistorySection<Row extends { readonly id: string }>({
  desk: { request, filter, setFilter, detail, showDetail, closeDetail },
  labels,
  columns,
  details,
}: HistorySectionProps<Row>) {
  const t = useT()
  // Appended after the caller's columns, so the button ends the row.
  const actions: Column<Row> = {
    title: t(common.actions),
    isTitleHidden: true,
    kind: 'actions',
    className: 'py-1!',
    // Passes just the id: the desk fetches the record again, so the dialog may be more recent than
    // the row. It opens when the answer has been stored; a failed fetch stores nothing.
    cell: ({ id }) => (
      <IconButton label={t(labels.details)} onClick={() => showDetail(id)}>
        <Eye />
      </IconButton>
    ),
  }
  return (
    <section className="flex flex-col gap-3">
      <PageHeader isSection title={t(labels.title)}>
        <Select
          aria-label={t(common.status)}
          className="min-w-40"
          options={[
            { value: 'all', text: t(labels.all) },
            { value: 'open', text: t(common.open) },
            { value: 'closed', text: t(common.closed) },
          ]}
          value={filter}
          onValueChange={setFilter}
        />
      </PageHeader>
      <Card className="overflow-hidden">
        <Loaded
          request={request}
          label={t(common.loading)}
          className={request.value ? undefined : 'min-h-36'}
        >
          {({ history }) =>
            history.length > 0 ? (
              <RecordTable
                rows={history}
                columns={[...columns, actions]}
                // in a small window the times and titles take two lines, so that the difference stays in sight
                className="-mb-px **:[td,th]:px-2.5 **:[td,th]:whitespace-normal"
              />
            ) : (
              <EmptyState title={t(labels.none)} />
            )
          }
        </Loaded>
      </Card>
      {detail && (
        <Dialog
          open
          size="large"
          title={t(labels.details)}
          onOpenChange={closeDetail}
          footer={<Button onClick={closeDetail}>{t(common.close)}</Button>}
        >
          {details(detail)}
        </Dialog>
      )}
    </section>
  )
}
