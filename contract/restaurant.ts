import { z } from 'zod'
import { defineChannels } from './channel.ts'

export const restaurantChannels = defineChannels({
  tablesListAreas: {
    channel: 'tables:list-areas',
    api: 'tables.listAreas',
    result: z.array(restaurantAreaSummarySchema),
  },
  tablesSaveArea: {
    channel: 'tables:save-area',
    api: 'tables.saveArea',
    request: saveRestaurantAreaInputSchema,
    result: restaurantAreaSummarySchema,
  },
  tablesList: { channel: 'tables:list', api: 'tables.list', result: z.array(restaurantTableSummarySchema) },
  tablesSaveTable: {
    channel: 'tables:save-table',
    api: 'tables.saveTable',
    request: saveRestaurantTableInputSchema,
    result: restaurantTableSummarySchema,
  },
  restaurantOrdersCreate: {
    channel: 'restaurant-orders:create',
    api: 'restaurantOrders.create',
    request: createRestaurantOrderInputSchema,
    result: restaurantOrderSummarySchema,
  },
  restaurantOrdersListOpen: {
    channel: 'restaurant-orders:list-open',
    api: 'restaurantOrders.listOpen',
    result: z.array(restaurantOrderDetailSchema),
  },
  restaurantOrdersSetStatus: {
    channel: 'restaurant-orders:set-status',
    api: 'restaurantOrders.setStatus',
    request: setRestaurantOrderStatusInputSchema,
    result: restaurantOrderSummarySchema,
    args: ['orderId', 'status'],
  },
  restaurantOrdersLinkSale: {
    channel: 'restaurant-orders:link-sale',
    api: 'restaurantOrders.linkSale',
    request: linkRestaurantOrderSaleInputSchema,
    result: restaurantOrderSummarySchema,
    args: ['orderId', 'saleId'],
  },
})
