/*
 * Joins the request handlers of suppliers, purchases, purchase documents and reports into one
 * list, giving each group only the service it works with.
 */
import type { Handler } from '#main/runtime/index.ts'
import { purchaseDocumentHandlers } from './document/handlers.ts'
import { purchaseHandlers } from './purchases/handlers.ts'
import { procurementReportHandlers } from './report/handlers.ts'
import type { ProcurementServices } from './services.ts'
import { supplierHandlers } from './suppliers/handlers.ts'

export const procurementHandlers = (services: ProcurementServices): readonly Handler[] => [
  ...supplierHandlers(services.supplier),
  ...purchaseHandlers(services.purchase),
  ...purchaseDocumentHandlers(services.printing),
  ...procurementReportHandlers(services.report),
]
