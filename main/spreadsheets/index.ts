// Nothing here loads the workbook library: that stays in the spreadsheet process.
export type { ColumnLayout } from './serialize-workbook.ts'
export { serveTasks } from './serve-tasks.ts'
export { limitsFor, type SheetLimits, SheetProcess } from './sheet-process.ts'
export { WORKBOOK_MIME_TYPE, WorkbookWriter } from './workbook-writer.ts'
