import { isWebClient } from '#bridge/is-web-client.ts'
import { ExportButtons } from '#renderer/reports/export-buttons.tsx'
import type { TableExport } from '#renderer/reports/export-table.ts'
import { useLanguageStore } from '#renderer/ui/language.ts'

interface DesktopExportProps extends Pick<TableExport, 'build'> {
  /** Called without a message when the next export starts. */
  readonly showError: (message: string | undefined) => void
}

/** The export buttons in the workspace's language. A browser can't save tables, so it gets none. */
export function DesktopExport({ build, showError }: DesktopExportProps) {
  const ar = useLanguageStore(({ direction }) => direction === 'rtl')
  if (isWebClient) return null
  const start = () => {
    showError(undefined)
    return build()
  }
  return <ExportButtons ar={ar} build={start} onError={showError} />
}
