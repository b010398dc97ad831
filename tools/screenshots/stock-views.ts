import { inventory } from '#renderer/inventory/inventory-labels.ts'
import { counting } from '#renderer/inventory/stocktake/stocktake-labels.ts'
import type { Label } from '#renderer/ui/language.ts'
import { further, route } from './common-views.ts'
import type { View } from './photographer.ts'

const tab = (name: string, label: Label): View => ({
  name,
  async open(page, text) {
    await route('inventory').open(page, text)
    await page.within('group', text(inventory.title)).click('button', text(label))
  },
})

const stock = tab('stock', inventory.tabStock)

/** A new stocktake with a saved count, a refused one and one that is being typed. */
const stocktake: View = {
  name: 'stock-counting',
  async open(page, text) {
    // the one that was photographed in the look before
    await page.evaluate(`desktopApi.inventory.listStocktakes({ withoutLines: true })
      .then(([last]) => last?.status === 'open' && desktopApi.inventory.cancelStocktake(last.id))`)
    await page.reload()
    await further('', stock, inventory.startStocktake).open(page, text)
    await page.click('button', text(counting.nextUncounted))
    await page.typeByHand('7', 'Enter', ...'1.5', 'Enter', '4')
    await page.see(text(counting.notSaved))
  },
}

/** The inventory screen of a shop that has traded and bought. */
export const STOCK_VIEWS: readonly View[] = [
  stock,
  tab('stock-movements', inventory.tabMovements),
  further('stock-receive', stock, inventory.receive),
  further('stock-adjust', stock, inventory.adjust),
  further('stock-write-off', stock, inventory.writeOff),
  stocktake,
]
