/*
 * Ties each inventory channel to the permission it needs and to a method of one of three services:
 * `stock` answers questions, `action` changes stock, and `stocktake` runs the counts. The handlers
 * hold no rules of their own and pass the input on unchanged, with the actor where the method
 * takes one.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { InventoryServices } from './services.ts'

/** Stocktake changes return the whole stocktake, so they need the read permission too. */
const COUNT = ['inventory.stocktake', 'inventory.read'] as const

/**
 * Two channels, "inventory:adjust" and "stock:adjust", lead to the same method under the same
 * permission, so a change to one belongs in the other too. The question for expired products needs
 * the permission to complete sales, so a cashier can ask it without being allowed to read the
 * inventory.
 */
export const inventoryHandlers = ({ stock, action, stocktake }: InventoryServices): readonly Handler[] => [
  handler('inventory:list', 'inventory.read', query => stock.list(query)),
  handler('inventory:movements:list', 'inventory.read', query => stock.listMovements(query)),
  handler('inventory:moved-stock', 'inventory.read', query => stock.movedStock(query)),
  handler('inventory:alerts', 'inventory.read', () => stock.alerts()),
  handler('inventory:valuation', 'inventory.read', () => stock.valuation()),
  handler('inventory:expired-only', 'sales.complete', productIds => stock.expiredOnly(productIds)),

  handler('inventory:receive', 'inventory.receive', (input, actor) => action.receive(input, actor)),
  handler('inventory:issue', 'inventory.issue', (input, actor) => action.issue(input, actor)),
  handler('inventory:adjust', 'inventory.adjust', (input, actor) => action.adjust(input, actor)),
  handler('stock:adjust', 'inventory.adjust', (input, actor) => action.adjust(input, actor)),
  handler('inventory:write-off', 'inventory.writeoff', (input, actor) => action.writeOff(input, actor)),

  handler('inventory:stocktake:start', 'inventory.stocktake', (input, actor) =>
    stocktake.startStocktake(input, actor),
  ),
  handler('inventory:stocktake:update-line', COUNT, input => stocktake.updateStocktakeLine(input)),
  handler('inventory:stocktake:complete', COUNT, (id, actor) => stocktake.completeStocktake(id, actor), {
    // Takes only the id and reads the stocktake as it now stands, without completing it a second
    // time.
    answerAgain: id => stocktake.getStocktake(id),
  }),
  handler('inventory:stocktake:cancel', COUNT, (id, actor) => stocktake.cancelStocktake(id, actor)),
  handler('inventory:stocktake:get', 'inventory.read', id => stocktake.getStocktake(id)),
  handler('inventory:stocktake:list', 'inventory.read', query => stocktake.listStocktakes(query)),
]
