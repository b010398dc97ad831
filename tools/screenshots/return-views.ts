/*
 * Opens the returns screen, its lists of sales and purchases, and the dialog that returns one of
 * them. The views build on each other by calling `open`: a tab, then the dialog on a row of it,
 * then a filled form. All but the last leave the shop as it was; the last really returns a carton
 * of milk, and `milkLeft` carries that from one picture round to the next.
 */
import { returnsLabels } from '#renderer/returns/returns-labels.ts'
import { common } from '#renderer/ui/common-labels.ts'
import type { Label } from '#renderer/ui/language.ts'
import { DAIRY_PURCHASE } from '../window/shop-buying.ts'
import { COMPANY_INVOICE } from '../window/shop-sales.ts'
import { route } from './common-views.ts'
import type { View } from './photographer.ts'

const tab = (name: string, label: 'tabHistory' | 'tabSales' | 'tabPurchases'): View => ({
  name,
  async open(page, text) {
    await route('returns').open(page, text)
    await page.find('group', text(returnsLabels.title)) // the invoices, which may still show, have a like one
    await page.within('group', text(returnsLabels.title)).click('button', text(returnsLabels[label]))
  },
})

const returnOf = (name: string, list: View, invoiceNumber: string): View => ({
  name,
  async open(page, text) {
    await list.open(page, text)
    await page.within('row', invoiceNumber).click('button', text(returnsLabels.createReturn))
    // The dialog must name the same invoice, which shows that the right row was used.
    await page.within('dialog', invoiceNumber).see(text(returnsLabels.createReturn))
  },
})

/** Each photograph of a finished return takes one back. */
let milkLeft = 12
/**
 * The field's label states how many can still be returned, so it is sought with the current count:
 * "12" in the first round, "11" after one finished return.
 */
const milk = (text: (label: Label) => string) => `حليب كامل الدسم 1 لتر (${text(common.maxQty)} ${milkLeft})`

const sales = tab('returns-sales', 'tabSales')
const returnOfSale = returnOf('returns-of-sale', sales, COMPANY_INVOICE)
const purchases = tab('returns-purchases', 'tabPurchases')

/** In the small café, whose owner has no open shift and which has one sale at 19.00. */
export const cashRefundWithoutShift: View = {
  name: 'returns-without-shift',
  async open(page, text) {
    await sales.open(page, text)
    // The sale is found by its amount, which works as long as no other row contains 19.00.
    await page.within('row', '19.00').click('button', text(returnsLabels.createReturn))
    await page.choose('combobox', text(returnsLabels.refundMethod), text(common.cash))
    await page.see(text(returnsLabels.cashInNoShift))
  },
}

/** The returns screen of a shop that has traded and bought. */
export const RETURN_VIEWS: readonly View[] = [
  tab('returns', 'tabHistory'),
  sales,
  returnOfSale,
  purchases,
  returnOf('returns-of-purchase', purchases, DAIRY_PURCHASE),
  {
    name: 'return-of-partly-paid',
    async open(page, text) {
      await returnOfSale.open(page, text)
      const form = page.within('dialog', COMPANY_INVOICE)
      // With up to four rounds, each taking one back after this view, 12, 11, 10 and 9 cartons are
      // left here, so 8 stays within the limit.
      await form.type('textbox', milk(text), '8')
      // All six go back, and with the milk that makes the form speak of cash to hand back.
      await form.type('textbox', `لبنة (${text(common.maxQty)} 6)`, '6')
      await form.see(text(returnsLabels.handBackCash))
    },
  },
  {
    name: 'returned-sale',
    async open(page, text) {
      await returnOfSale.open(page, text)
      const form = page.within('dialog', COMPANY_INVOICE)
      await form.type('textbox', milk(text), '1')
      await form.type('textbox', text(common.reason), text(common.reason))
      // A single carton is worth 6.50 and is credited, with no cash involved.
      await form.see(`${text(returnsLabels.handBackCredit)}\n6.50`)
      await form.click('button', text(returnsLabels.createReturn))
      await page.see(text(returnsLabels.returned))
      // Counted down only once the return is confirmed; otherwise the next search for the milk
      // field would use a wrong maximum.
      milkLeft--
    },
  },
]
