/*
 * Offers the export buttons for the page on show and builds its table only when they ask for it.
 * The buttons are disabled while the page loads or if it has no table.
 */
import { isWebClient } from '#bridge/is-web-client.ts'
import { refusal } from '#contract/domain-error.ts'
import { MAX_ROWS } from '#contract/table-export.ts'
import { ExportButtons } from '#renderer/reports/export-buttons.tsx'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { accounting } from './accounting-labels.ts'
import type { LoadedView } from './view.tsx'

interface ExportBooksProps {
  /** What the page shows; absent while it loads. */
  readonly shown: LoadedView | undefined
  readonly onStart: () => void
  readonly onSaved: (filePath: string) => void
  readonly onError: (text: string) => void
}

/** Saves what the page shows. A browser can't save tables. */
export function ExportBooks({ shown, onStart, onSaved, onError }: ExportBooksProps) {
  const t = useT()
  const ar = useDirection() === 'rtl'
  if (isWebClient) return null
  // The limit holds for each section by itself, header and footer not counted: exactly MAX_ROWS
  // rows pass, one more is refused. The refusal rejects the promise that ExportButtons gets from
  // build.
  async function build() {
    onStart()
    const table = await shown?.table?.(t)
    if (table?.sections.some(({ rows }) => rows.length > MAX_ROWS)) throw refusal(accounting.tooManyRows)
    return table
  }
  return <ExportButtons disabled={!shown?.table} ar={ar} build={build} onSaved={onSaved} onError={onError} />
}
