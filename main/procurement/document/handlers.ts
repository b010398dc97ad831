/*
 * Connects two request channels to the printing of purchase documents; each lists a printing
 * permission beside "purchases.read", and only printing passes on the actor.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { PurchasePrintingService } from './purchase-printing-service.ts'

export const purchaseDocumentHandlers = (printing: PurchasePrintingService): readonly Handler[] => [
  handler('purchases:preview', ['printing.read', 'purchases.read'], input => printing.preview(input)),
  handler('purchases:print', ['printing.print', 'purchases.read'], (input, actor) =>
    printing.print(input, actor),
  ),
]
