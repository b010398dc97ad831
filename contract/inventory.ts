import { z } from 'zod'
import { defineChannels } from './channel.ts'
import { recordIdSchema } from './building-blocks.ts'

export const inventoryChannels = defineChannels({
  stockAdjust: {
    channel: 'stock:adjust',
    api: 'stock.adjust',
    request: adjustStockInputSchema,
    answer: 'ok',
  },
  inventoryList: {
    channel: 'inventory:list',
    api: 'inventory.list',
    request: inventoryListQuerySchema,
    result: inventoryListResultSchema,
  },
  inventoryMovementsList: {
    channel: 'inventory:movements:list',
    api: 'inventory.listMovements',
    request: inventoryMovementListQuerySchema,
    result: inventoryMovementListResultSchema,
  },
  inventoryAlerts: {
    channel: 'inventory:alerts',
    api: 'inventory.alerts',
    result: inventoryAlertsSummarySchema,
  },
  inventoryValuation: {
    channel: 'inventory:valuation',
    api: 'inventory.valuation',
    result: inventoryValuationSummarySchema,
  },
  inventoryExpiredOnly: {
    channel: 'inventory:expired-only',
    api: 'inventory.expiredOnly',
    request: z.array(recordIdSchema).max(500),
    requestCheckedBy: 'service',
  },
  inventoryReceive: {
    channel: 'inventory:receive',
    api: 'inventory.receive',
    request: receiveStockInputSchema,
    result: safeInventoryMovementSummarySchema,
  },
  inventoryIssue: {
    channel: 'inventory:issue',
    api: 'inventory.issue',
    request: issueStockInputSchema,
    result: safeInventoryMovementSummarySchema,
  },
  inventoryAdjust: {
    channel: 'inventory:adjust',
    api: 'inventory.adjust',
    request: adjustStockInputSchema,
    result: safeInventoryMovementSummarySchema,
  },
  inventoryWriteOff: {
    channel: 'inventory:write-off',
    api: 'inventory.writeOff',
    request: writeOffStockInputSchema,
    result: safeInventoryMovementSummarySchema,
  },
  inventoryStocktakeStart: {
    channel: 'inventory:stocktake:start',
    api: 'inventory.startStocktake',
    request: startStocktakeInputSchema,
    result: safeStocktakeSummarySchema,
  },
  inventoryStocktakeGet: {
    channel: 'inventory:stocktake:get',
    api: 'inventory.getStocktake',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeStocktakeSummarySchema,
  },
  inventoryStocktakeList: {
    channel: 'inventory:stocktake:list',
    api: 'inventory.listStocktakes',
    result: z.array(safeStocktakeSummarySchema),
  },
  inventoryStocktakeUpdateLine: {
    channel: 'inventory:stocktake:update-line',
    api: 'inventory.updateStocktakeLine',
    request: updateStocktakeLineInputSchema,
    result: safeStocktakeSummarySchema,
  },
  inventoryStocktakeComplete: {
    channel: 'inventory:stocktake:complete',
    api: 'inventory.completeStocktake',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeStocktakeSummarySchema,
  },
  inventoryStocktakeCancel: {
    channel: 'inventory:stocktake:cancel',
    api: 'inventory.cancelStocktake',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeStocktakeSummarySchema,
  },
})
