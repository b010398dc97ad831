import { type Handler, handler } from '#main/runtime/index.ts'
import type { ReportsServices } from './services.ts'

export const reportsHandlers = ({ tableExport, saveDownload }: ReportsServices): readonly Handler[] => [
  // no permission: the file holds only what the screen was allowed to load
  handler('export:table', 'any user', (payload, actor) => tableExport.export(payload, actor)),
  handler('export:file', 'any user', async file => ({ filePath: await saveDownload(file) })),
]
