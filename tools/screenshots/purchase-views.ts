/*
 * Covers the purchases page: its tabs, the preview of one purchase, and the form for a new one,
 * first empty and then filled in and refused. The longer views call the `open` of a shorter one
 * and go on from there, so each can be photographed without the others.
 */
import { purchases } from '#renderer/procurement/purchase-labels.ts'
import { newPurchase } from '#renderer/procurement/purchases/new-purchase/new-purchase-labels.ts'
import { suppliers } from '#renderer/procurement/supplier-labels.ts'
import { common } from '#renderer/ui/common-labels.ts'
import type { Label } from '#renderer/ui/language.ts'
import { DAIRY_PURCHASE, SUPPLIERS } from '../window/shop-buying.ts'
import { dialog, route } from './common-views.ts'
import type { View } from './photographer.ts'

const tab = (name: string, label: Label): View => ({
  name,
  async open(page, text) {
    await route('purchases').open(page, text)
    // Kept to the main area, so that a button of the same name elsewhere, as in the sidebar, can't
    // be hit.
    await page.within('main', text(purchases.title)).click('button', text(label))
  },
})
const list = tab('purchases', purchases.title)

const preview: View = {
  name: 'purchase-preview',
  async open(page, text) {
    await list.open(page, text)
    await page.click('button', `${text(common.preview)} ${DAIRY_PURCHASE}`)
    // The preview's document sits in a frame of its own, and its number must show there, not just
    // in the list behind.
    await page.frame(text(purchases.purchasePreviewTitle)).see(DAIRY_PURCHASE)
  },
}

const emptyForm = dialog('purchase-new', 'purchases', purchases.newPurchase)

/** Sent with a line that lacks its VAT recovery. */
const filledForm: View = {
  name: 'purchase-new-refused',
  async open(page, text) {
    await emptyForm.open(page, text)
    await page.choose('combobox', text(common.supplier), SUPPLIERS.importer)
    // Enter takes the product that the search found and makes it a line, which is then found by
    // its SKU to get its quantity.
    for (const sku of ['MILK-1L', 'YOG-170', 'BUTTER-2']) {
      await page.type('combobox', text(purchases.searchProducts), sku)
      await page.press('Enter')
      await page.within('listitem', sku).type('textbox', text(common.qty), '24')
    }
    // Only the milk gets an amount here; the other two lines are left as they were added.
    await page.within('listitem', 'MILK-1L').type('textbox', text(newPurchase.partialRecovery), '100')
    await page.type('textbox', text(purchases.invoiceDiscount), '25')
    await page.click('button', text(purchases.completePurchase))
  },
}

export const PURCHASE_VIEWS: readonly View[] = [
  list,
  tab('purchases-suppliers', suppliers.title),
  tab('purchases-report', common.report),
  preview,
  emptyForm,
  filledForm,
]
