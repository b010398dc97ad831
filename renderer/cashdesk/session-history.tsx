/*
 * Fits the shared history section to cash sessions by giving it labels, columns and the content of
 * the dialog. The section does the filtering and opens the record, and this component only turns a
 * session into cells and figures. An expected balance of null is a dash in the table, whereas the
 * dialog falls back to the current balance; an expected balance of 0 is shown as it is, since only
 * a missing value falls back.
 */
import { formatMoney } from '#common/format-money.ts'
import type { SafeCashSessionSummary } from '#contract/cash.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { formatDateTime, formatOptionalTime } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { cash } from './cash-labels.ts'
import { closingMoney, Difference, FigureList, StatusBadge } from './figures.tsx'
import { HistorySection } from './history-section.tsx'
import { TransactionTable } from './transaction-table.tsx'
import type { DeskPage } from './use-desk-page.ts'

/**
 * Labels are still untranslated here and go through t when the section renders, so a constant can
 * follow a change of language.
 */
const LABELS = {
  title: cash.sessionHistory,
  all: cash.allSessions,
  none: cash.noSessionsFound,
  details: cash.sessionDetails,
}

export function SessionHistory({
  desk,
}: {
  /**
   * List and get share this row type, so the columns and the dialog read the same shape.
   */
  readonly desk: DeskPage<unknown, unknown, SafeCashSessionSummary>
}) {
  const t = useT()
  return (
    <HistorySection
      desk={desk}
      labels={LABELS}
      columns={[
        { title: t(common.status), kind: 'status', cell: ({ status }) => <StatusBadge status={status} /> },
        { title: t(cash.opened), kind: 'date', cell: ({ openedAt }) => formatDateTime(openedAt) },
        { title: t(cash.closed), kind: 'date', cell: ({ closedAt }) => formatOptionalTime(closedAt) },
        { title: t(cash.opening), kind: 'money', cell: session => formatMoney(session.openingBalance) },
        { title: t(cash.expected), kind: 'money', cell: session => closingMoney(session.expectedBalance) },
        { title: t(cash.actual), kind: 'money', cell: session => closingMoney(session.actualBalance) },
        {
          title: t(common.difference),
          kind: 'money',
          // A difference of -10 is red, 5 is amber, 0 has no colour and null is a dash.
          cell: session => <Difference amount={session.difference} />,
        },
      ]}
      details={detail => (
        <>
          <FigureList
            className="mb-5 grid-cols-3"
            figures={[
              [common.status, <StatusBadge key="status" status={detail.status} />],
              [cash.openedBy, detail.openedBy.displayName],
              [cash.openingBalance, formatMoney(detail.openingBalance)],
              [cash.currentExpected, formatMoney(detail.expectedBalance ?? detail.currentBalance)],
              [cash.actualBalance, closingMoney(detail.actualBalance)],
              [common.difference, <Difference key="difference" amount={detail.difference} />],
            ]}
          />
          <TransactionTable transactions={detail.transactions} />
        </>
      )}
    />
  )
}
