/*
 * Plays one sale at the register from the empty screen to the card payment. Every view after the
 * first goes on from the one before it, so the list is a script: its order can't change, and a
 * view has to leave the cart as the next ones expect it.
 */
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { register } from '#renderer/sales/register/register-labels.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { COMPANY } from '../window/shop-sales.ts'
import type { View } from './photographer.ts'

/** One sale on its way, never completed. */
export const registerViews = (empty: View): View[] => [
  empty,
  {
    name: 'register-cart',
    goesOn: true,
    async open(page) {
      // The spread turns each barcode into single key presses, as a scanner sends them. The six
      // scans cover five products, since the one ending in 0 comes twice, and together they make
      // 76.20.
      for (const product of '001234') await page.press(...`628100000001${product}`, 'Enter')
      await page.see('76.20')
    },
  },
  {
    name: 'register-missed',
    goesOn: true,
    async open(page, text) {
      await page.press(...'404404404', 'Enter', ...'DATE-box7', 'Enter')
      // Two codes were missed, and the alert is checked for the later one.
      await page.within('alert', text(register.noProductBarcode)).see('DATE-box7')
    },
  },
  {
    name: 'register-search',
    goesOn: true,
    async open(page, text) {
      await page.press('Escape')
      await page.type('combobox', text(register.productSearch), '62')
      await page.see(text(register.stockShort))
    },
  },
  {
    name: 'register-payment',
    goesOn: true,
    async open(page, text) {
      // The search is emptied before the payment is opened, as the view before left "62" in it.
      // The 100 received is more than the 76.20 due, by 23.80.
      await page.type('combobox', text(register.productSearch), '')
      await page.press('F4')
      await page.type('textbox', text(payment.amountReceived), '100')
    },
  },
  {
    name: 'register-business-buyer',
    goesOn: true,
    async open(page, text) {
      await page.press('Escape')
      await page.click('button', text(common.credit))
      await page.type('combobox', text(common.customer), COMPANY)
      // The company has to be in the list before Enter is pressed, or there would be nothing to
      // choose.
      await page.within('listbox', COMPANY).see(COMPANY)
      await page.press('Enter')
    },
  },
  {
    name: 'register-on-account',
    goesOn: true,
    async open(page, text) {
      await page.press('F4')
      // Less than the total this time: 20 of 76.20 leaves 56.20 for the customer's account.
      await page.type('textbox', text(payment.amountReceived), '20')
    },
  },
  {
    name: 'register-card',
    goesOn: true,
    async open(page, text) {
      await page.press('Escape')
      // The sale was switched to credit two views ago and has to be a cash sale again before F7.
      await page.within('group', text(register.saleType)).click('button', text(common.cash))
      await page.press('F7')
      await page.see(text(payment.cardPaymentNote))
    },
  },
]
