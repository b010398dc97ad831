/*
 * Ties each purchase channel to the permission it needs and to one call on the purchase service,
 * which does the work.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { PurchaseService } from './purchase-service.ts'

/**
 * Offered prices go with the right to complete a purchase, so a buyer needs no read permission for
 * them.
 */
export const purchaseHandlers = (purchase: PurchaseService): readonly Handler[] => [
  handler('purchases:list', 'purchases.read', query => purchase.list(query)),
  handler('purchases:get', 'purchases.read', id => purchase.get(id)),
  handler('purchases:complete', 'purchases.complete', (input, actor) => purchase.complete(input, actor)),
  handler('purchases:return', 'purchases.return', (input, actor) => purchase.createReturn(input, actor)),
  handler('purchases:offered-prices', 'purchases.complete', ids => purchase.offeredPrices(ids)),
  handler('purchases:report', 'purchases.read', () => purchase.report()),
]
