import { designLabels } from '#renderer/documents/design/design-labels.ts'
import { receiveOnlineOrders } from '../window/cafe-online-orders.ts'
import type { Page } from '../window/page.ts'
import { fillCafe } from '../window/small-cafe.ts'
import { employ, signIn } from '../window/small-shop.ts'
import { CAFE_REGISTER_VIEWS } from './cafe-register-views.ts'
import { invoiceDesign } from './common-views.ts'
import { addDemoMenu, MENU_VIEWS } from './menu-views.ts'
import { ORDER_VIEWS } from './order-views.ts'
import { PANEL_VIEWS } from './panel-views.ts'
import { photographAlone } from './photograph-alone.ts'
import { photograph, type View } from './photographer.ts'
import { cashRefundWithoutShift } from './return-views.ts'

/** The views of a café, signed in as its administrator. */
const CAFE_VIEWS: readonly View[] = [
  ...ORDER_VIEWS,
  ...MENU_VIEWS,
  ...CAFE_REGISTER_VIEWS,
  cashRefundWithoutShift,
  ...PANEL_VIEWS,
  invoiceDesign('cafe-invoice-design', designLabels.cafeSheet),
]

/** Fills a new café, whose data is in the folder, and photographs it. */
export async function photographCafe(page: Page, folder: string): Promise<void> {
  await employ(page)
  await signIn(page)
  await fillCafe(page)
  receiveOnlineOrders(folder)
  await addDemoMenu(page)
  await photograph(page, CAFE_VIEWS)
}

// The café alone: `node tools/screenshots/cafe-views.ts menu kitchen` takes the views whose names hold one of the words.
if (import.meta.main) await photographAlone('cafe', photographCafe)
