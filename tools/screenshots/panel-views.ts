/*
 * Opens the parts of the menu page that deal with supplies and option groups. The form for a new
 * supply builds on the supplies tab, while the options view goes its own way, through a search for
 * one item to the groups linked with it.
 */
import { menu } from '#renderer/restaurant/menu/menu-labels.ts'
import { menuOptions } from '#renderer/restaurant/options/option-labels.ts'
import { supplies } from '#renderer/restaurant/supplies/supply-labels.ts'
import { ITEM_WITH_OPTIONS } from '../window/small-cafe.ts'
import { further, route } from './common-views.ts'
import type { View } from './photographer.ts'

const suppliesTab = further('menu-supplies', route('menu'), menu.supplies)

/** The menu page's tabs for supplies and option groups. */
export const PANEL_VIEWS: readonly View[] = [
  suppliesTab,
  further('menu-supplies-new', suppliesTab, supplies.newSupply),
  {
    name: 'menu-options',
    async open(page, text) {
      await route('menu').open(page, text)
      await page.click('button', text(menu.options))
      await page.type('searchbox', text(menuOptions.searchItem), text(ITEM_WITH_OPTIONS))
      await page.press('Enter')
      // The result is named by item and price together, so the small café must keep selling it at
      // 16.00.
      await page.click('button', `${text(ITEM_WITH_OPTIONS)} 16.00`)
      await page.find('button', text(menuOptions.saveLinks))
      await page.click('button', text({ en: 'Size (3)', ar: 'الحجم (3)' }))
    },
  },
]
