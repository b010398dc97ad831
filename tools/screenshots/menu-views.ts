/*
 * Leads the photographer through a café's menu page: its items, its categories and units, and the
 * dialogs of one item's card. The views find their own way by opening the items list first, except
 * the exempt item, which changes the form that the view before it left open, so those two must
 * stay neighbours in the list. The demo items are added by way of the same list.
 */
import { itemForm, menu, vatCategories } from '#renderer/restaurant/menu/menu-labels.ts'
import type { Label } from '#renderer/ui/language.ts'
import type { Page } from '../window/page.ts'
import { ITEM_WITH_OPTIONS } from '../window/small-cafe.ts'
import { route } from './common-views.ts'
import { setLook, type View } from './photographer.ts'

const items: View = {
  name: 'menu',
  async open(page, text) {
    await route('menu').open(page, text)
    await page.click('button', text(menu.items))
  },
}

/** What a button on an item's card opens. */
const ofCard = (name: string, button: Label): View => ({
  name,
  async open(page, text) {
    await items.open(page, text)
    await page.within('listitem', text(ITEM_WITH_OPTIONS)).click('button', text(button))
  },
})

export const MENU_VIEWS: readonly View[] = [
  items,
  {
    name: 'menu-categories',
    async open(page, text) {
      await items.open(page, text)
      await page.click('button', text(menu.categoriesAndUnits))
    },
  },
  ofCard('menu-item', menu.editItem),
  {
    name: 'menu-item-exempt',
    goesOn: true,
    open: (page, text) => page.choose('combobox', text(itemForm.vat), text(vatCategories.E)),
  },
  ofCard('menu-item-delete', menu.deleteItem),
]

/** Gives the café items with pictures. */
export async function addDemoMenu(page: Page): Promise<void> {
  await setLook(page, { direction: 'rtl' }) // the store's last pictures leave the screens in English
  // No photographer is at work here to supply a translator, so this one picks the Arabic text, to
  // match the look just set.
  await items.open(page, ({ ar }) => ar)
  await page.click('button', menu.demoItems.ar)
  await page.see('تمت إضافة 12')
}
