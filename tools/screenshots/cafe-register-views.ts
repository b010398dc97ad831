/*
 * Takes one café order through the register, a picture at each stage. Only the first view goes to
 * the page by itself. The others have `goesOn` and begin on the screen that the view before them
 * left, so they work only in this order, and a changed step shows in all later pictures.
 */
import { cafeRegister, optionChooser } from '#renderer/restaurant/register/cafe-register-labels.ts'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { ITEM_WITH_OPTIONS } from '../window/small-cafe.ts'
import { route } from './common-views.ts'
import type { View } from './photographer.ts'

/**
 * The category is part of a drink button's name and is the same in both languages, so it doesn't
 * go through `text`.
 */
const DRINKS = 'مشروبات مختصة'

/** One order from its first tap to its invoice. */
export const CAFE_REGISTER_VIEWS: readonly View[] = [
  {
    name: 'cafe-register',
    async open(page, text) {
      await route('register').open(page, text)
      // its name alone stands on the kitchen's cards too, which may still show
      await page.find('button', `${text(ITEM_WITH_OPTIONS)} 16.00 ${DRINKS}`)
    },
  },
  {
    name: 'cafe-register-options',
    goesOn: true,
    // The hibiscus costs 14.00. The second drink opens its options, where oat milk adds 4.00 to
    // its 16.00.
    async open(page, text) {
      await page.click('button', `${text({ en: 'Iced hibiscus', ar: 'كركديه بارد' })} 14.00 ${DRINKS}`)
      await page.click('button', `${text(ITEM_WITH_OPTIONS)} 16.00 ${DRINKS}`)
      await page.click('button', `${text({ en: 'Oat milk', ar: 'حليب شوفان' })} +4.00`)
    },
  },
  {
    name: 'cafe-register-add-on',
    goesOn: true,
    // Only this click puts the second drink into the cart, where its line then offers the add-on.
    async open(page, text) {
      await page.click('button', text(optionChooser.addToCart))
      await page.within('listitem', text(ITEM_WITH_OPTIONS)).click('button', text(cafeRegister.addOn))
      await page.type('textbox', text(cafeRegister.addOnField), 'بدون رغوة')
    },
  },
  {
    name: 'cafe-register-order',
    goesOn: true,
    async open(page, text) {
      await page.click('button', text(common.save))
      await page.choose('combobox', text(cafeRegister.table), 'T4')
      await page.see('[dine-in][T4]')
    },
  },
  {
    name: 'cafe-register-sold',
    goesOn: true,
    async open(page, text) {
      await page.click('button', text(cafeRegister.pay))
      await page.type('textbox', text(payment.amountReceived), '50')
      await page.click('button', text(payment.completeSale))
      await page.see(text(cafeRegister.invoiceCreated))
    },
  },
  // also uses up the sale that the invoices page would open by itself at the next visit
  {
    name: 'cafe-register-invoice',
    goesOn: true,
    // 14.00 + 16.00 + 4.00 = 34.00: the add-on typed by hand has cost nothing.
    async open(page, text) {
      await page.click('button', text(payment.viewInvoice))
      await page.within('dialog', 'INV-').see('34.00')
    },
  },
]
