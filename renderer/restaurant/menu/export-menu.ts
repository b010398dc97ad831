import { ipcClient } from '#bridge/ipc-client.ts'
import { downloadExport } from '#renderer/ui/download-export.ts'

/** Saves the products of this search and category as a workbook, deleted items and supplies included. */
export async function exportMenu(search: string, categoryId: string | null): Promise<void> {
  const query = { search, categoryId, brandId: null, status: 'all', format: 'xlsx' } as const
  const { fileName, mimeType, dataBase64 } = await ipcClient.products.exportProducts(query)
  await downloadExport(fileName.replace(/^products-/, 'menu-'), mimeType, dataBase64)
}
