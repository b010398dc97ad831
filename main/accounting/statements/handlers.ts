/*
 * Connects the accounting request names to the methods of the statements, all under the permission
 * 'accounting.read'. Queries about a span of time go through periodOf first, so the statements get
 * a Period rather than raw input.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import { endOf, periodOf } from '../calendar.ts'
import type { Statements } from './statements.ts'

/**
 * Where a day is optional, `asOf && endOf(asOf)` passes a missing one on as undefined and turns a
 * given one into the end of that day, so that what happened during it still counts.
 */
export const statementHandlers = (statements: Statements): readonly Handler[] => [
  handler('accounting:trial-balance', 'accounting.read', query => statements.trialBalance(periodOf(query))),
  handler('accounting:ledger', 'accounting.read', query =>
    statements.accountLedger(query.accountId, periodOf(query)),
  ),
  handler('accounting:integrity', 'accounting.read', () => statements.integrity()),
  handler('accounting:income-statement', 'accounting.read', query =>
    statements.incomeStatement(periodOf(query)),
  ),
  handler('accounting:balance-sheet', 'accounting.read', ({ asOf }) =>
    statements.balanceSheet(asOf && endOf(asOf)),
  ),
  handler('accounting:vat-return', 'accounting.read', query => statements.vatReturn(periodOf(query))),
  handler('accounting:aging', 'accounting.read', ({ kind, asOf }) =>
    statements.aging(kind, asOf && endOf(asOf)),
  ),
  handler('accounting:cash-flow', 'accounting.read', query => statements.cashFlow(periodOf(query))),
  handler('accounting:cost-center-report', 'accounting.read', query =>
    statements.costCenterReport(periodOf(query)),
  ),
  handler('accounting:budget-vs-actual', 'accounting.read', ({ year, month }) =>
    statements.budgetVsActual(year, month),
  ),
]
