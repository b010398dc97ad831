/*
 * Collects a workbook in memory over several messages, then serializes it on request. The sheets
 * live in this module, so one process holds one workbook, and a sheet must be added before its
 * rows, which refer to it by the returned index.
 */
import { type Row, type Sheet, type SheetLayout, serializeWorkbook } from './serialize-workbook.ts'
import { serveTasks } from './serve-tasks.ts'

// Runs in the spreadsheet process of a `WorkbookWriter`.

const sheets: Sheet[] = []

const tasks = {
  /** Returns the sheet's index. */
  addSheet: (layout: SheetLayout): number => sheets.push({ ...layout, rows: [] }) - 1,
  // Rows are pushed one by one, because spreading a very long array into `push` can overflow the
  // stack. For an unknown index nothing is added.
  addRows(index: number, rows: readonly Row[]): void {
    for (const row of rows) sheets[index]?.rows.push(row)
  },
  writeBytes: (): Uint8Array => serializeWorkbook(sheets),
  writeBase64: (): string => serializeWorkbook(sheets).toString('base64'),
}
export type WorkbookTasks = typeof tasks

serveTasks(tasks)
