/*
 * Declares the requests and results for cashier shifts: starting and ending one, looking shifts
 * up, reporting on them and setting whether sales require one. A shift starts with its opening
 * cash and ends with the counted cash, and both steps answer with the same summary that the
 * lookups and the list use. The status joins that summary with the setting. The table at the end
 * binds the schemas to their channels.
 */
import { z } from 'zod'
import { isoDateTimeSchema, moneySchema, pageFields, pageOf, recordIdSchema } from './building-blocks.ts'
import { openOrClosedFilterSchema, openOrClosedSchema } from './cash.ts'
import { defineChannels } from './channel.ts'
import { actorSchema, optionalText } from './shared-fields.ts'

/**
 * The opening cash has no default, so an empty drawer has to be stated rather than left out.
 */
const startShiftInputSchema = z.object({ openingCash: moneySchema, notes: optionalText(500) })
export type StartShiftInput = z.infer<typeof startShiftInputSchema>

/**
 * Only the counted cash is sent. The expected cash and the difference appear in the answer alone,
 * and a caller that sends them has them dropped in parsing.
 */
const endShiftInputSchema = z.object({
  shiftId: recordIdSchema,
  actualCash: moneySchema,
  notes: optionalText(500),
})
export type EndShiftInput = z.infer<typeof endShiftInputSchema>

const updateShiftSettingsInputSchema = z.object({ requireShiftForSales: z.boolean() })
export type UpdateShiftSettingsInput = z.infer<typeof updateShiftSettingsInputSchema>

/**
 * Without a status the query covers open and closed shifts. An absent and a null cashier both
 * pass, so a reader has to treat them alike.
 */
const shiftListQuerySchema = z.object({
  status: openOrClosedFilterSchema.default('all'),
  cashierUserId: recordIdSchema.nullish(),
  ...pageFields,
})
export type ShiftListQuery = z.infer<typeof shiftListQuerySchema>

const shiftSettingsSummarySchema = z.object({ requireShiftForSales: z.boolean() })
export type ShiftSettingsSummary = z.infer<typeof shiftSettingsSummarySchema>

/** The expected and counted cash and their difference are null while the shift is open. */
const safeShiftSummarySchema = z.object({
  id: recordIdSchema,
  status: openOrClosedSchema,
  cashier: actorSchema,
  closedBy: actorSchema.nullable(),
  openingCash: z.number(),
  expectedCash: z.number().nullable(),
  actualCash: z.number().nullable(),
  difference: z.number().nullable(),
  salesCount: z.int(),
  salesTotal: z.number(),
  cashSales: z.number(),
  notes: z.string().nullable(),
  openedAt: isoDateTimeSchema,
  closedAt: isoDateTimeSchema.nullable(),
})
/**
 * The schema doesn't tie the null fields to `status`: an open shift with a `closedAt` would pass.
 * Code that builds a summary has to keep them in step, and code that reads one must check for null
 * before calculating. `difference` has no lower limit, so it can be negative.
 */
export type SafeShiftSummary = z.infer<typeof safeShiftSummarySchema>

/**
 * One answer tells both whether sales need a shift and whether the caller has one, which is null
 * if not.
 */
const shiftStatusSummarySchema = z.object({
  settings: shiftSettingsSummarySchema,
  /** The caller's own. */
  currentShift: safeShiftSummarySchema.nullable(),
})
export type ShiftStatusSummary = z.infer<typeof shiftStatusSummarySchema>

const shiftListResultSchema = pageOf(safeShiftSummarySchema)
export type ShiftListResult = z.infer<typeof shiftListResultSchema>

/**
 * The report takes no request, so a caller can't narrow it to a period or a cashier.
 */
const shiftReportSummarySchema = z.object({
  openShiftCount: z.int(),
  closedShiftCount: z.int(),
  totalSales: z.number(),
  totalCashSales: z.number(),
  totalDifference: z.number(),
})
export type ShiftReportSummary = z.infer<typeof shiftReportSummarySchema>

/**
 * `shiftsStatus` and `shiftsCurrent` share a result schema and differ in `isLookUp`. Starting and
 * ending set `takesKey`; changing the setting doesn't.
 */
export const shiftsChannels = defineChannels({
  shiftsStatus: {
    channel: 'shifts:status',
    api: 'shifts.status',
    does: 'reads',
    browsers: 'signed in',
    result: shiftStatusSummarySchema,
  },
  shiftsCurrent: {
    channel: 'shifts:current',
    api: 'shifts.current',
    does: 'reads',
    isLookUp: true,
    browsers: 'signed in',
    result: shiftStatusSummarySchema,
  },
  shiftsStart: {
    channel: 'shifts:start',
    api: 'shifts.start',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    request: startShiftInputSchema,
    result: safeShiftSummarySchema,
  },
  shiftsEnd: {
    channel: 'shifts:end',
    api: 'shifts.end',
    does: 'writes',
    browsers: 'signed in',
    takesKey: true,
    request: endShiftInputSchema,
    result: safeShiftSummarySchema,
  },
  shiftsGet: {
    channel: 'shifts:get',
    api: 'shifts.get',
    does: 'reads',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeShiftSummarySchema,
  },
  shiftsList: {
    channel: 'shifts:list',
    api: 'shifts.list',
    does: 'reads',
    browsers: 'signed in',
    request: shiftListQuerySchema,
    result: shiftListResultSchema,
  },
  shiftsReport: {
    channel: 'shifts:report',
    api: 'shifts.report',
    does: 'reads',
    browsers: 'signed in',
    result: shiftReportSummarySchema,
  },
  shiftsGetSettings: {
    channel: 'shifts:get-settings',
    api: 'shifts.getSettings',
    does: 'reads',
    browsers: 'signed in',
    result: shiftSettingsSummarySchema,
  },
  shiftsUpdateSettings: {
    channel: 'shifts:update-settings',
    api: 'shifts.updateSettings',
    does: 'writes',
    browsers: 'signed in',
    request: updateShiftSettingsInputSchema,
    result: shiftSettingsSummarySchema,
  },
})
