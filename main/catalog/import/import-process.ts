import { type SheetLimits, SheetProcess } from '#main/spreadsheets/index.ts'
import type { ImportTasks } from './sheet-tasks.ts'

/** The spreadsheet process that knows the product file. */
export class ImportProcess extends SheetProcess<ImportTasks> {
  constructor(limits?: SheetLimits) {
    super(new URL('./sheet-tasks.ts', import.meta.url), limits)
  }
}
