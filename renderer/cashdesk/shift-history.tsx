/*
 * Fits the shared history section to shifts, with one row for a shift and a dialog that adds its
 * sales total and sales count. Opening cash and sales total are formatted directly, while expected
 * cash, actual cash and the difference can be null and go through helpers that show a dash for it.
 * The section owns the filter control and the dialog frame, so this component keeps no state.
 */
import { formatMoney } from '#common/format-money.ts'
import type { SafeShiftSummary } from '#contract/shifts.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { formatDateTime, formatOptionalTime } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { closingMoney, Difference, FigureList, StatusBadge } from './figures.tsx'
import { HistorySection } from './history-section.tsx'
import { shifts } from './shift-labels.ts'
import type { DeskPage } from './use-desk-page.ts'

/**
 * Must cover the four keys that the section asks for; it translates them itself.
 */
const LABELS = {
  title: shifts.shiftHistory,
  all: shifts.allShifts,
  none: shifts.noShiftsFound,
  details: shifts.shiftDetails,
}

/**
 * The desk comes from the page, so a reload there also renews this list.
 */
export function ShiftHistory({ desk }: { readonly desk: DeskPage<unknown, unknown, SafeShiftSummary> }) {
  const t = useT()
  return (
    <HistorySection
      desk={desk}
      labels={LABELS}
      columns={[
        {
          title: t(shifts.cashier),
          className: 'wrap-anywhere min-w-28',
          // A name can be long and without spaces: the class lets it break inside a word, and the
          // minimum width keeps the column from shrinking to a few letters.
          cell: shift => shift.cashier.displayName,
        },
        { title: t(common.status), kind: 'status', cell: shift => <StatusBadge status={shift.status} /> },
        { title: t(shifts.openedAt), kind: 'date', cell: shift => formatDateTime(shift.openedAt) },
        { title: t(shifts.closedAt), kind: 'date', cell: shift => formatOptionalTime(shift.closedAt) },
        { title: t(shifts.openingCash), kind: 'money', cell: shift => formatMoney(shift.openingCash) },
        { title: t(shifts.expectedCash), kind: 'money', cell: shift => closingMoney(shift.expectedCash) },
        { title: t(shifts.actualCash), kind: 'money', cell: shift => closingMoney(shift.actualCash) },
        {
          title: t(shifts.cashDifference),
          kind: 'money',
          // Uses the same component as the dialog, so a shortage has the same colour in both
          // places.
          cell: shift => <Difference amount={shift.difference} />,
        },
      ]}
      details={detail => (
        <FigureList
          className="grid-cols-4"
          figures={[
            [shifts.cashier, detail.cashier.displayName],
            [common.status, <StatusBadge key="status" status={detail.status} />],
            [shifts.openingCash, formatMoney(detail.openingCash)],
            [shifts.salesTotal, formatMoney(detail.salesTotal)],
            [shifts.expectedCash, closingMoney(detail.expectedCash)],
            [shifts.actualCash, closingMoney(detail.actualCash)],
            [shifts.cashDifference, <Difference key="difference" amount={detail.difference} />],
            [shifts.salesCount, detail.salesCount],
          ]}
        />
      )}
    />
  )
}
