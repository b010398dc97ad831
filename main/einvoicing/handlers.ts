import { type Handler, handler } from '#main/runtime/index.ts'
import type { EInvoicingServices } from './services.ts'

export const eInvoicingHandlers = (services: EInvoicingServices): readonly Handler[] => [
  handler('zatca:monitor', 'zatca.view', query => services.monitor(query)),
  handler('zatca:monitor-detail', 'zatca.view', ({ id }) => services.monitorDetail(id)),
  handler('zatca:export-archive', 'zatca.manage', range => services.archive.export(range)),
]
