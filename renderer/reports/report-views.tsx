/*
 * Ties each report id to a function that loads the report and returns it as an element. view joins
 * a call with the component that draws its answer and hides the report's own type, so callers deal
 * with a query and a ReactNode.
 */
import type { ComponentType, ReactNode } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { ReportDateRangeQuery } from '#contract/reports.ts'
import { BalanceSheet } from './balance-sheet.tsx'
import { IncomeStatement } from './income-statement.tsx'
import { PeriodSales } from './period-sales.tsx'
import { PurchaseTotals } from './purchase-totals.tsx'

interface ReportProps<Report> {
  readonly report: Report
}

/**
 * Both arguments share the type Report, so a component that can't take the answer doesn't compile.
 */
const view =
  <Report,>(
    ask: (query: ReportDateRangeQuery) => Promise<Report>,
    View: ComponentType<ReportProps<Report>>,
  ) =>
  async (query: ReportDateRangeQuery): Promise<ReactNode> => <View report={await ask(query)} />

/** How each report is loaded and drawn, in the order of the page's list. */
export const REPORTS = {
  'daily-sales': view(query => ipcClient.reports.dailySales(query), PeriodSales),
  'monthly-sales': view(query => ipcClient.reports.monthlySales(query), PeriodSales),
  purchases: view(query => ipcClient.reports.purchases(query), PurchaseTotals),
  profit: view(query => ipcClient.reports.profit(query), IncomeStatement),
  'balance-sheet': view(query => ipcClient.reports.balanceSheet(query), BalanceSheet),
}

export type ReportId = keyof typeof REPORTS
/**
 * Object.keys gives plain strings, hence the cast.
 */
export const REPORT_IDS = Object.keys(REPORTS) as ReportId[]
