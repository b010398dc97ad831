/*
 * Maps each tab and report to its label and its view. Most statements are put together here by
 * statementTab from a request, a function that builds the statement and, where the period filter
 * does not fit, other controls. The views are built once when the module loads; requests go out
 * when a view is loaded with a filter. Reports that are asked for with asOf send just the end of
 * the range and are paired with AsOfFilter.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import { accounting } from './accounting-labels.ts'
import { fixedAssets } from './assets/fixed-assets.tsx'
import { bankReconciliation } from './bank/bank-reconciliation.tsx'
import { health } from './health/health.tsx'
import { journal } from './journal/journal.tsx'
import { accountLedger } from './ledger/account-ledger.tsx'
import { rangeOf } from './period.ts'
import { AsOfFilter } from './period-filter.tsx'
import { agingReport } from './statements/aging-report.ts'
import { balanceSheet } from './statements/balance-sheet.ts'
import { budgetReport } from './statements/budget-report.ts'
import { cashFlow } from './statements/cash-flow.ts'
import { centerReport } from './statements/center-report.ts'
import { chartOfAccounts } from './statements/chart-of-accounts.ts'
import { incomeStatement } from './statements/income-statement.ts'
import { BudgetControls, CenterControls, ChartControls } from './statements/statement-controls.tsx'
import { statementTab } from './statements/statement-tab.tsx'
import { trialBalance } from './statements/trial-balance.ts'
import { vatReturn } from './statements/vat-return.ts'

/**
 * The client for requests, not the Books object that the controls receive under the same name.
 */
const books = ipcClient.accounting

/** The reports, in the order of their list. */
export const REPORTS = {
  income: {
    label: accounting.repIncome,
    view: statementTab(filter => books.incomeStatement(rangeOf(filter)), incomeStatement),
  },
  balance: {
    label: accounting.repBalance,
    view: statementTab(filter => books.balanceSheet({ asOf: rangeOf(filter).to }), balanceSheet, AsOfFilter),
  },
  vat: {
    label: accounting.repVat,
    view: statementTab(filter => books.vatReturn(rangeOf(filter)), vatReturn),
  },
  ar: { label: accounting.repArAging, view: aging('customer') },
  ap: { label: accounting.repApAging, view: aging('supplier') },
  cashflow: {
    label: accounting.repCashFlow,
    view: statementTab(filter => books.cashFlow(rangeOf(filter)), cashFlow),
  },
  budget: {
    label: accounting.repBudget,
    view: statementTab(
      ({ budgetYear, budgetMonth }) => books.budgetVsActual({ year: Number(budgetYear), month: budgetMonth }),
      budgetReport,
      BudgetControls,
    ),
  },
  centers: {
    label: accounting.repCenters,
    view: statementTab(filter => books.costCenterReport(rangeOf(filter)), centerReport, CenterControls),
  },
}
/**
 * Taken from the keys, so a new entry in REPORTS extends the type by itself.
 */
export type ReportId = keyof typeof REPORTS

/** The tabs in their order. "reports" shows the chosen report. */
export const TABS = {
  journal: { label: accounting.tabJournal, view: journal },
  accounts: {
    label: accounting.tabAccounts,
    view: statementTab(() => books.accounts(), chartOfAccounts, ChartControls),
  },
  trial: {
    label: accounting.tabTrial,
    view: statementTab(filter => books.trialBalance(rangeOf(filter)), trialBalance),
  },
  ledger: { label: accounting.tabLedger, view: accountLedger },
  reports: { label: accounting.tabReports, view: undefined },
  assets: { label: accounting.tabAssets, view: fixedAssets },
  bank: { label: accounting.tabBank, view: bankReconciliation },
  health: { label: accounting.tabHealth, view: health },
}
/**
 * Includes "reports", whose view is undefined; useBooks relies on that to fall back to the chosen
 * report.
 */
export type TabId = keyof typeof TABS

/**
 * Has to stay a function declaration: REPORTS calls it while the module loads, above this line,
 * and a const would not be initialized yet. The kind goes both into the request and into
 * agingReport, which returns the function that builds the statement, so the two cannot differ.
 */
function aging(kind: 'customer' | 'supplier') {
  return statementTab(
    filter => books.aging({ kind, asOf: rangeOf(filter).to }),
    agingReport(kind),
    AsOfFilter,
  )
}
