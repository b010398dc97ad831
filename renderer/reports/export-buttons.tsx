/*
 * Offers a button per allowed format and hands the screen's table to exportTable. While an export
 * runs, all the buttons are disabled and the pressed one shows "…".
 */
import { FileSpreadsheet, FileText } from 'lucide-react'
import { useState } from 'react'
import type { ExportFormat } from '#contract/table-export.ts'
import { Button } from '#renderer/ui/button.tsx'
import { Hint } from '#renderer/ui/hint.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { exportTable, type TableExport } from './export-table.ts'

/**
 * The order here is the order on screen; the formats prop merely filters it. The const assertion
 * keeps 'pdf' and 'xlsx' as literals that fit ExportFormat.
 */
const BUTTONS = [
  { format: 'pdf', name: 'PDF', Icon: FileText, hint: { en: 'Export PDF', ar: 'تصدير PDF' } },
  { format: 'xlsx', name: 'Excel', Icon: FileSpreadsheet, hint: { en: 'Export Excel', ar: 'تصدير Excel' } },
] as const

interface ExportButtonsProps extends TableExport {
  readonly disabled?: boolean
  readonly formats?: readonly ExportFormat[]
}

/** Saves a screen's table as a PDF or a workbook, one export at a time. */
export function ExportButtons({ disabled, formats = ['pdf', 'xlsx'], ...table }: ExportButtonsProps) {
  const { isBusy, run } = useAction()
  // Keeps its value after the export ends, so it means something only together with isBusy.
  const [pressed, setPressed] = useState<ExportFormat>()
  const start = (format: ExportFormat) =>
    run(() => {
      setPressed(format)
      // Returned so that run can wait for it. A failed build or save is caught in exportTable and
      // goes to the screen's onError.
      return exportTable(format, table)
    })
  return (
    <div className="flex items-center gap-2">
      {BUTTONS.filter(({ format }) => formats.includes(format)).map(({ format, name, Icon, hint }) => (
        <Hint key={format} text={table.ar ? hint.ar : hint.en}>
          {/* as wide while it shows "…", so that nothing beside it moves */}
          <Button
            size="small"
            className="min-w-20"
            disabled={disabled || isBusy}
            onClick={() => start(format)}
          >
            <Icon />
            {isBusy && pressed === format ? '…' : name}
          </Button>
        </Hint>
      ))}
    </div>
  )
}
