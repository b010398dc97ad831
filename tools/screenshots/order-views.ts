/*
 * Lists the screens of a café's orders, kitchen and tables for the photographer, most of them
 * plain routes or dialogs.
 */
import { orderLabels } from '#renderer/restaurant/orders/order-labels.ts'
import { tableLabels } from '#renderer/restaurant/tables/table-labels.ts'
import { TABLE_OF_CANCELLED } from '../window/small-cafe.ts'
import { dialog, route } from './common-views.ts'
import type { View } from './photographer.ts'

export const ORDER_VIEWS: readonly View[] = [
  route('orders'),
  {
    name: 'orders-refusal',
    async open(page, text) {
      await route('orders').open(page, text)
      // The café has an order at this table whose sale was cancelled, so asking for its checkout
      // brings up the refusal instead.
      await page.within('article', TABLE_OF_CANCELLED).click('button', text(orderLabels.openCheckout))
      await page.see(text(orderLabels.saleCancelled))
    },
  },
  route('kitchen'),
  route('tables'),
  dialog('tables-new-area', 'tables', tableLabels.addArea),
  dialog('tables-new-table', 'tables', tableLabels.addTable),
]
