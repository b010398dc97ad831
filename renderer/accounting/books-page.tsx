/*
 * Draws the accounting page: the tab buttons, a toolbar with the tab's own controls and the
 * export, the loaded content with its pager, and the dialogs. The page keeps no state itself;
 * `useBooks` holds it. The tab's view supplies the controls, and what was loaded brings a `show`
 * function that turns the shared `books` into content. Filter changes from the pager go through
 * `books.setFilter`, and a saved dialog comes back through `onSaved`, which closes it and loads
 * the page anew.
 */
import type { ReactNode } from 'react'
import type { AuthenticatedUser } from '#contract/access.ts'
import { invoices } from '#renderer/sales/invoices/invoice-labels.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { ChoiceButtons } from '#renderer/ui/choice-buttons.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { fill, useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { ListCard, Page, PageHeader, Toolbar } from '#renderer/ui/page.tsx'
import { Pager } from '#renderer/ui/pager.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { Success } from '#renderer/ui/success.tsx'
import { accounting } from './accounting-labels.ts'
import { BookDialogs } from './book-dialogs.tsx'
import { ExportBooks } from './export-books.tsx'
import { ReportList } from './report-list.tsx'
import { TABS, type TabId } from './tabs.ts'
import { useBooks } from './use-books.ts'

/**
 * `Object.keys` is typed as `string[]`, hence the cast. The buttons follow the order of the keys
 * in `TABS`.
 */
const TAB_IDS = Object.keys(TABS) as TabId[]

interface BooksPageProps {
  readonly actor: AuthenticatedUser
  /** When the books began. */
  readonly startedAt: string | null
}

/** The frame around the tabs, which know what they ask for, show and export. */
export function BooksPage({ actor, startedAt }: BooksPageProps) {
  const t = useT()
  const page = useBooks(actor)
  // `shown` is handed to the export only while no request is running, so that content about to be
  // replaced is not passed on as the current one.
  const { tab, view, books, request, shown, error, notice } = page
  // `shown` may be undefined, and destructuring that would throw, hence the empty object. Without
  // `paging` there is no pager, and none either when everything fits on one page: 45 rows at 20 a
  // page give Math.ceil(45 / 20) = 3 pages, 20 rows give no pager.
  const { paging } = shown ?? {}
  // Takes a node instead of a string, so that a caller can isolate the direction of what it names,
  // as the export does with its left-to-right path.
  const showSaved = (what: ReactNode) =>
    page.setNotice(
      <>
        {t(accounting.saved)}
        {what}
      </>,
    )
  return (
    <Page>
      <PageHeader title={t(accounting.title)} description={t(accounting.description)}>
        <RefreshButton request={request} />
      </PageHeader>
      {error && <Alert>{error}</Alert>}
      {notice && <Success>{notice}</Success>}
      <ChoiceButtons
        label={t(accounting.title)}
        options={TAB_IDS.map(value => ({ value, text: t(TABS[value].label) }))}
        value={tab}
        onValueChange={page.setTab}
      />
      <Toolbar>
        {view.Controls && <view.Controls books={books} />}
        <div className="ms-auto">
          <ExportBooks
            shown={request.isBusy ? undefined : shown}
            onStart={() => {
              // Both messages are cleared at the start, so that one left from an earlier action is
              // not taken for the outcome of this export.
              page.setNotice(undefined)
              page.setProblem(undefined)
            }}
            onSaved={path => showSaved(<bdi dir="ltr">{path}</bdi>)}
            onError={page.setProblem}
          />
        </div>
      </Toolbar>
      <ListCard>
        <div className="flex">
          {tab === 'reports' && <ReportList value={page.report} onValueChange={page.setReport} />}
          <Loaded request={request} label={t(common.loading)} className="min-w-0 grow">
            {({ show }) => show(books)}
          </Loaded>
        </div>
        {paging && paging.total > paging.pageSize && (
          <Pager
            text={fill(t(invoices.position), {
              ...paging,
              count: Math.ceil(paging.total / paging.pageSize),
            })}
            {...paging}
            page={books.filter.journalPage}
            isBusy={request.isBusy}
            onPageChange={journalPage => books.setFilter({ journalPage })}
          />
        )}
      </ListCard>
      <BookDialogs
        task={page.task}
        startedAt={startedAt}
        filter={books.filter}
        accounts={books.accounts}
        centers={books.centers}
        onClose={page.closeTask}
        onSaved={() => {
          // The dialog closes at once instead of staying open until the reload has ended; `void`
          // marks that nobody waits for that promise.
          page.closeTask()
          void books.reload()
        }}
        showSaved={showSaved}
      />
    </Page>
  )
}
