import type { Page } from '../window/page.ts'
import { buyAndReturn } from '../window/shop-buying.ts'
import { tradeForADay } from '../window/shop-sales.ts'
import { employ, signIn, stockShelves } from '../window/small-shop.ts'
import { photographAlone } from './photograph-alone.ts'
import { photograph, type View } from './photographer.ts'
import { PURCHASE_VIEWS } from './purchase-views.ts'
import { RETURN_VIEWS } from './return-views.ts'
import { STOCK_VIEWS } from './stock-views.ts'
import { SUPPLIER_VIEWS } from './supplier-views.ts'

/** The views of buying, stock and returns, signed in as the administrator. */
const BUYING_VIEWS: readonly View[] = [...SUPPLIER_VIEWS, ...PURCHASE_VIEWS, ...STOCK_VIEWS, ...RETURN_VIEWS]

/** Lets a store that has traded for a day buy, and photographs it. */
export async function photographBuying(page: Page): Promise<void> {
  await buyAndReturn(page)
  await photograph(page, BUYING_VIEWS)
}

// Buying alone: `node tools/screenshots/buying-views.ts supplier stock` takes the views whose names hold one of the words.
if (import.meta.main)
  await photographAlone('retail', async page => {
    await employ(page)
    await signIn(page)
    await stockShelves(page)
    await tradeForADay(page)
    await photographBuying(page)
  })
