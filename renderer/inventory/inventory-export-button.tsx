/*
 * Offers the inventory as a workbook, built only when the user asks for it. The build reads the
 * list of the open tab page by page, turns the rows into a table and reports through the page's
 * export note, which the page shows above its tabs.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import type { ExportTable } from '#contract/table-export.ts'
import { ExportButtons } from '#renderer/reports/export-buttons.tsx'
import { fill, useDirection, useT } from '#renderer/ui/language.ts'
import { movementsExport, readAllPages, stockExport } from './inventory-export.ts'
import { inventory } from './inventory-labels.ts'
import type { InventoryPage } from './use-inventory.ts'

interface InventoryExportButtonProps {
  readonly tab: 'stock' | 'movements'
  readonly page: InventoryPage
}

/** Saves the filtered stock list or the movement journal as a workbook. */
export function InventoryExportButton({ tab, page: { filter, setExportNote } }: InventoryExportButtonProps) {
  const t = useT()
  const direction = useDirection()
  // Stays below the hooks, which must run on every render.
  if (isWebClient) return null

  async function readTable() {
    if (tab === 'movements') {
      const read = await readAllPages(ipcClient.inventory.listMovements, row => row.id)
      return { ...read, table: movementsExport(read.rows, direction) }
    }
    // The paging is spread after the filter, so its page and page size win over any in the filter.
    // Movements are read without the filter.
    const read = await readAllPages(
      paging => ipcClient.inventory.list({ ...filter, ...paging }),
      row => row.productId,
    )
    return { ...read, table: stockExport(read.rows, filter.status, direction) }
  }
  async function buildInventoryExport(): Promise<ExportTable> {
    setExportNote(undefined)
    const { table, rows, total, isCutShort } = await readTable()
    // With 60,000 rows and room for 50,000, the same sentence goes into the note on screen and
    // into the subtitle, after a status such as “low” if there is one, so the file itself says
    // that it is incomplete.
    if (!isCutShort) return table
    const text = fill(t(inventory.exportCutShort), { count: rows.length, total })
    setExportNote({ tone: 'warn', text })
    return { ...table, subtitle: table.subtitle ? `${table.subtitle} · ${text}` : text }
  }
  return (
    <ExportButtons
      formats={['xlsx']}
      ar={direction === 'rtl'}
      build={buildInventoryExport}
      onError={text => setExportNote({ tone: 'bad', text })}
    />
  )
}
