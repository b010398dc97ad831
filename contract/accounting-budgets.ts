// Cost centres, and what each account may spend in a month or a year.
import { z } from 'zod'
import { fiscalYearSchema, ledgerIdSchema, money, rangeQuerySchema } from './accounting.ts'
import type { AccountingStatus, BudgetLine, CostCenterSummary } from './accounting-results.ts'
import type { BudgetReport, CostCenterReport } from './accounting-statements.ts'
import { defineChannels, typed } from './channel.ts'

/**
 * Trimmed before it is measured, so spaces alone are refused. Creating and renaming share it and
 * accept the same names.
 */
const costCenterName = z.string().trim().min(1).max(80)

/**
 * The code is given only here: the update below has no field for it.
 */
const createCostCenterInputSchema = z.object({
  code: z.string().trim().min(1).max(20),
  name: costCenterName,
})
export type CreateCostCenterInput = z.infer<typeof createCostCenterInputSchema>

/**
 * Only `id` is required, so a new name and a change of `isActive` can be sent separately or
 * together.
 */
const updateCostCenterInputSchema = z.object({
  id: ledgerIdSchema,
  name: costCenterName.optional(),
  isActive: z.boolean().optional(),
})
export type UpdateCostCenterInput = z.infer<typeof updateCostCenterInputSchema>

/** The cost centre of postings that name none; null clears it. */
const setDefaultCostCenterSchema = z.object({ id: ledgerIdSchema.nullable() })
/**
 * `id` may be null but not absent: clearing the default takes an explicit null, and an empty
 * object is refused.
 */
export type SetDefaultCostCenterInput = z.infer<typeof setDefaultCostCenterSchema>

/**
 * Reading a budget, comparing it with the actual figures and, through `extend`, setting it all
 * name their period in this way. Month 12 passes, while 13 and 1.5 are refused.
 */
const budgetQuerySchema = z.object({
  year: fiscalYearSchema,
  /** Absent or 0: the budget of the whole year. */
  month: z.int().min(0).max(12).optional(),
})
export type BudgetQuery = z.infer<typeof budgetQuerySchema>

/** Replaces the whole budget of the period. */
const setBudgetInputSchema = budgetQuerySchema.extend({
  lines: z.array(z.object({ accountId: ledgerIdSchema, amount: money })).max(500),
})
/**
 * An empty list of lines is valid. With 501 lines the whole request is refused, not just the last
 * line. The schema doesn't compare lines with each other, so it lets an account appear twice.
 */
export type SetBudgetInput = z.infer<typeof setBudgetInputSchema>

/**
 * Only the cost centre report may be called without a request, which then counts as an empty
 * object. The two budget reads have no such default, because `year` is required. Each write
 * answers with a result to show: the cost centre, the lines of the budget or, for the default cost
 * centre, the `AccountingStatus`. All the writes are marked `leavesNothingToPost`.
 */
export const accountingBudgetsChannels = defineChannels({
  accountingCostCenters: {
    channel: 'accounting:cost-centers',
    api: 'accounting.costCenters',
    does: 'reads',
    browsers: 'signed in',
    result: typed<CostCenterSummary[]>(),
  },
  accountingCreateCostCenter: {
    channel: 'accounting:create-cost-center',
    api: 'accounting.createCostCenter',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    request: createCostCenterInputSchema,
    result: typed<CostCenterSummary>(),
  },
  accountingUpdateCostCenter: {
    channel: 'accounting:update-cost-center',
    api: 'accounting.updateCostCenter',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    request: updateCostCenterInputSchema,
    result: typed<CostCenterSummary>(),
  },
  accountingCostCenterReport: {
    channel: 'accounting:cost-center-report',
    api: 'accounting.costCenterReport',
    does: 'reads',
    browsers: 'signed in',
    request: rangeQuerySchema,
    absent: {},
    absentFor: 'service',
    result: typed<CostCenterReport>(),
  },
  accountingBudget: {
    channel: 'accounting:budget',
    api: 'accounting.budget',
    does: 'reads',
    browsers: 'signed in',
    request: budgetQuerySchema,
    result: typed<BudgetLine[]>(),
  },
  accountingSetBudget: {
    channel: 'accounting:set-budget',
    api: 'accounting.setBudget',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    request: setBudgetInputSchema,
    result: typed<BudgetLine[]>(),
  },
  accountingBudgetVsActual: {
    channel: 'accounting:budget-vs-actual',
    api: 'accounting.budgetVsActual',
    does: 'reads',
    browsers: 'signed in',
    request: budgetQuerySchema,
    result: typed<BudgetReport>(),
  },
  accountingSetDefaultCostCenter: {
    channel: 'accounting:set-default-cost-center',
    api: 'accounting.setDefaultCostCenter',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    request: setDefaultCostCenterSchema,
    result: typed<AccountingStatus>(),
  },
})
