import { defineChannels } from './channel.ts'
import { recordIdSchema } from './building-blocks.ts'

export const shiftsChannels = defineChannels({
  shiftsStatus: { channel: 'shifts:status', api: 'shifts.status', result: shiftStatusSummarySchema },
  shiftsCurrent: { channel: 'shifts:current', api: 'shifts.current', result: shiftStatusSummarySchema },
  shiftsStart: {
    channel: 'shifts:start',
    api: 'shifts.start',
    request: startShiftInputSchema,
    result: safeShiftSummarySchema,
  },
  shiftsEnd: {
    channel: 'shifts:end',
    api: 'shifts.end',
    request: endShiftInputSchema,
    result: safeShiftSummarySchema,
  },
  shiftsGet: {
    channel: 'shifts:get',
    api: 'shifts.get',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeShiftSummarySchema,
  },
  shiftsList: {
    channel: 'shifts:list',
    api: 'shifts.list',
    request: shiftListQuerySchema,
    result: shiftListResultSchema,
  },
  shiftsReport: { channel: 'shifts:report', api: 'shifts.report', result: shiftReportSummarySchema },
  shiftsGetSettings: {
    channel: 'shifts:get-settings',
    api: 'shifts.getSettings',
    result: shiftSettingsSummarySchema,
  },
  shiftsUpdateSettings: {
    channel: 'shifts:update-settings',
    api: 'shifts.updateSettings',
    request: updateShiftSettingsInputSchema,
    result: shiftSettingsSummarySchema,
  },
})
