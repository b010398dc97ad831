/*
 * Lists sales per period in a table with a closing row of sums. Rows and sums both come from the
 * report; this code only gives them ids, translates the headings and formats the money.
 */
import { useMemo } from 'react'
import { formatMoney } from '#common/format-money.ts'
import type { DailySalesReport, ReportPeriodRow } from '#contract/reports.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { type Label, useT } from '#renderer/ui/language.ts'
import { type Column, RecordTable } from '#renderer/ui/record-table.tsx'
import { reports } from './report-labels.ts'

/**
 * Adds the id that rows are given below, and the totals row has the same shape.
 */
type Row = ReportPeriodRow & { readonly id: string }

/** The sales of each day or month, with their sum. */
export function PeriodSales({ report }: { readonly report: DailySalesReport }) {
  const t = useT()
  const columns = useMemo(() => periodColumns(t), [t])
  // The period doubles as the id, so it must be unique within a report.
  const rows = useMemo(() => report.rows.map(row => ({ ...row, id: row.period })), [report])
  // Takes the report's own sums and puts the word for total where a row has its period. The spread
  // comes first so that these two fields win.
  const totals = { ...report.totals, id: 'total', period: t(common.total) }
  return <RecordTable rowHeight={40} minWidth={620} columns={columns} rows={rows} totals={totals} />
}

/**
 * The given widths add up to 81%, which leaves 19% for the period. The counts are printed as they
 * are, and the three amounts go through formatMoney.
 */
const periodColumns = (t: (label: Label) => string): Column<Row>[] => [
  { title: t(reports.period), className: 'tabular-nums', cell: ({ period }) => period },
  { title: t(common.sales), kind: 'quantity', width: '13%', cell: ({ saleCount }) => saleCount },
  { title: t(common.returns), kind: 'quantity', width: '13%', cell: ({ returnCount }) => returnCount },
  { title: t(reports.gross), kind: 'money', width: '19%', cell: ({ grossSales }) => formatMoney(grossSales) },
  { title: t(reports.net), kind: 'money', width: '19%', cell: ({ netSales }) => formatMoney(netSales) },
  { title: t(common.tax), kind: 'money', width: '17%', cell: ({ tax }) => formatMoney(tax) },
]
