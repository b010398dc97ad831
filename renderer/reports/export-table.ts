import { failureMessage } from '#bridge/boundary-errors.ts'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { ExportFormat, ExportTable } from '#contract/table-export.ts'
import { shellLabel } from '#renderer/ui/language.ts'

const EXPORT_FAILED = { en: 'Export failed: ', ar: 'تعذّر التصدير: ' }

export interface TableExport {
  /** Gives the table, or nothing to stop quietly. */
  readonly build: () => Promise<ExportTable | null | undefined>
  /** True for an Arabic file, which reads from right to left. */
  readonly ar: boolean
  readonly onSaved?: (filePath: string) => void
  readonly onError?: (message: string) => void
}

/** Builds the table and has it saved. A cancelled save dialog calls neither `onSaved` nor `onError`. */
export async function exportTable(format: ExportFormat, { build, ar, onSaved, onError }: TableExport) {
  const direction = ar ? 'rtl' : 'ltr'
  try {
    const table = await build()
    if (!table) return
    const result = await ipcClient.exports.table({ ...table, format, direction })
    if (result.saved) onSaved?.(result.filePath)
  } catch (failure) {
    onError?.(shellLabel(EXPORT_FAILED, direction) + failureMessage(failure, direction))
  }
}
