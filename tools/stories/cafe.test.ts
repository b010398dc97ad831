/*
 * Takes a new café from an empty menu to a finished kitchen order. The set-up steps build on one
 * another: the demo items come first, then the sizes for one of them, a supply and a table, and
 * the sale at the table uses them all. That sale is then followed through its notes, its receipt,
 * the kitchen and the table's state. Where the register offers no action for a step, the test
 * calls desktopApi inside the page. Amounts come from the item's 18.00 plus the size's extra
 * price.
 */
import { expect, test } from 'vitest'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import type { RestaurantOrderSummary, RestaurantTableSummary } from '#contract/restaurant.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { products } from '#renderer/catalog/product-labels.ts'
import { printing } from '#renderer/documents/printing-labels.ts'
import { menu } from '#renderer/restaurant/menu/menu-labels.ts'
import { menuSearch } from '#renderer/restaurant/menu-search-labels.ts'
import { menuOptions } from '#renderer/restaurant/options/option-labels.ts'
import { orderLabels, STATUS_LABEL } from '#renderer/restaurant/orders/order-labels.ts'
import { cafeRegister, optionChooser } from '#renderer/restaurant/register/cafe-register-labels.ts'
import { supplies } from '#renderer/restaurant/supplies/supply-labels.ts'
import { tableLabels } from '#renderer/restaurant/tables/table-labels.ts'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { startApplication } from '../window/application.ts'
import { goTo } from '../window/go-to.ts'
import type { Page } from '../window/page.ts'
import { employ, signIn } from '../window/small-shop.ts'

/** Of the demo menu, at 18.00. */
const ITEM = 'كابتشينو'
/**
 * A tile's accessible name consists of the name, price and category, so clicking it by this text
 * checks all three.
 */
const TILE = `${ITEM} 18.00 مشروبات ساخنة`
const [SIZE, SMALL, LARGE] = ['الحجم', 'صغير', 'كبير']
const CATEGORY = 'عصائر طازجة'
const CUPS = 'أكواب ورقية'
const TABLE = 'T07'
const ADD_ON = 'قرفة على الوجه'
const INTERNAL_NOTE = 'ضيف المدير'
const INVOICE = 'INV-000001'

test('a new café sets up its menu, sells at a table, and follows an order through the kitchen', async () => {
  await using application = await startApplication({ folder: temporaryFolder(), track: 'cafe' })
  const { page } = application
  await employ(page)
  await signIn(page)
  await page.resize(960, 640)

  await goTo(page, 'menu')
  await page.click('button', menu.loadDemoItems.ar)
  await page.see('تمت إضافة 12 صنف تجريبي بنجاح')
  // The helpers that follow go on from the screen on which the one before ended: categories, sizes
  // and supplies are all reached from the menu, without going to it again.
  await addCategory(page)
  await offerSizes(page)
  await addSupply(page)
  await addTable(page)
  await sellAtTable(page)

  // the table and the internal note are kept in the sale's notes, which are never printed
  const { id: saleId, notes } = await onlySale(page)
  expect(notes).toBe(`[dine-in][${TABLE}]\n${INTERNAL_NOTE}`)
  // Read before a kitchen order exists. The table must be missing here, and its presence after the
  // order is linked shows where the receipt gets it from.
  const receipt = await previewReceipt(page)
  for (const printed of [ITEM, LARGE, ADD_ON, '22.50']) expect(receipt).toContain(printed)
  for (const unprinted of [SMALL, INTERNAL_NOTE, 'dine-in', TABLE]) expect(receipt).not.toContain(unprinted)

  // a receipt takes its table from the sale's kitchen order
  await openKitchenOrder(page, saleId)
  expect(await previewReceipt(page)).toContain(TABLE)

  await orderDuringPriceRise(page)
  // The attempt with the changed price has left a coffee at 24.00 in the cart. It is cleared and
  // never sold, so the last invoice is still INV-000001.
  await page.click('button', cafeRegister.clear.ar)
  await page.click('button', payment.viewInvoice.ar)
  await page.within('dialog', INVOICE).see(INTERNAL_NOTE)
  await page.press('Escape')
  await goTo(page, 'tables')
  // The order still open in the kitchen keeps the table occupied.
  await page.within('listitem', TABLE).see(tableLabels.occupied.ar)

  await goTo(page, 'kitchen')
  const order = page.within('article', TABLE)
  for (const shown of [STATUS_LABEL.pending.ar, LARGE, ADD_ON]) await order.see(shown)
  // Guests' wishes such as the size and the add-on reach the kitchen; the internal note must not.
  await order.gone(INTERNAL_NOTE)
  // The order moves one status at a time, and each button bears the name of the status it leads
  // to, so this sequence can't be changed.
  for (const status of ['preparing', 'ready', 'completed'] as const)
    await order.click('button', STATUS_LABEL[status].ar)
  // A completed order leaves the kitchen's list, and with it the table becomes available again.
  await page.see(orderLabels.noOrders.ar)
  await goTo(page, 'tables')
  await page.within('listitem', TABLE).see(tableLabels.available.ar)

  // the table was of the last order
  await goTo(page, 'register')
  // Waits for the select to exist, since the script below reads its value directly and would fail
  // without it.
  await page.find('combobox', cafeRegister.table.ar)
  const chosenTable = `document.querySelector('select[aria-label="${cafeRegister.table.ar}"]').value`
  expect(await page.evaluate(chosenTable)).toBe('')
})

/**
 * Adds a category and uses it as a filter. The dialog is closed before the category's button on
 * the menu is clicked, and the filter is set back to all items at the end; otherwise the following
 * steps would see an empty list.
 */
async function addCategory(page: Page): Promise<void> {
  await page.click('button', menu.categoriesAndUnits.ar)
  await page.type('textbox', products.newCategory.ar, CATEGORY)
  await page.press('Enter')
  await page.within('dialog', menu.categoriesAndUnits.ar).see(CATEGORY)
  await page.press('Escape')
  await page.click('button', CATEGORY)
  await page.see(common.noMatches.ar) // the category is empty, and not the menu
  await page.click('button', common.all.ar)
}

/**
 * Creates a required single choice of two sizes and links it to one item. Saving the group and
 * linking it are separate steps, and the register asks for a size only after the second.
 */
async function offerSizes(page: Page): Promise<void> {
  const row = (number: number) => page.within('group', `${menuOptions.option.ar} ${number}`)
  await page.click('button', menu.options.ar)
  await page.type('textbox', menuOptions.groupName.ar, SIZE)
  await page.click('checkbox', menuOptions.singleChoice.ar)
  await page.click('checkbox', menuOptions.required.ar)
  await row(1).type('textbox', menuOptions.optionName.ar, SMALL)
  // The form starts with one option row; this button adds the second, which is then found by its
  // number.
  await page.click('button', menuOptions.option.ar)
  await row(2).type('textbox', menuOptions.optionName.ar, LARGE)
  await row(2).type('textbox', menuOptions.extraPrice.ar, '-4')
  await page.click('button', menuOptions.saveGroup.ar)
  // A negative extra price is refused and the form keeps its other entries, so that correcting
  // this field is enough to save.
  await page.see('أدخل مبلغاً من 0')
  // Arabic digits with the Arabic decimal separator: the register must later offer this size at
  // +4.50.
  await row(2).type('textbox', menuOptions.extraPrice.ar, '٤٫٥')
  await page.click('button', menuOptions.saveGroup.ar)
  await page.find('button', `${SIZE} (2)`)

  await page.type('searchbox', menuOptions.searchItem.ar, ITEM)
  await page.press('Enter')
  await page.click('button', `${ITEM} 18.00`)
  await page.click('checkbox', SIZE)
  await page.click('button', menuOptions.saveLinks.ar)
  await page.within('form', `${menuOptions.groupsOf.ar} ${ITEM}`).see(menuOptions.saved.ar)
}

/**
 * Adds a supply with no stock and an alert at 50, typed in Arabic digits. As 0 is below 50, the
 * row must call it low at once. The supply also serves the register's check that cups aren't
 * offered for sale.
 */
async function addSupply(page: Page): Promise<void> {
  await page.click('button', menu.supplies.ar)
  await page.click('button', supplies.newSupply.ar)
  await page.type('textbox', supplies.name.ar, CUPS)
  await page.type('textbox', supplies.alertWhenAt.ar, '٥٠')
  await page.click('button', common.save.ar)
  await page.within('row', CUPS).see(`0 — ${supplies.low.ar}`)
}

/**
 * Adds the café's table. With no order on it, it must start as available.
 */
async function addTable(page: Page): Promise<void> {
  await goTo(page, 'tables')
  await page.click('button', tableLabels.addTable.ar)
  await page.type('textbox', tableLabels.code.ar, TABLE)
  await page.click('button', common.save.ar)
  await page.within('listitem', TABLE).see(tableLabels.available.ar)
}

/**
 * Sells one large coffee at the table. The table is chosen before payment, because it goes into
 * the sale's notes together with the internal note.
 */
async function sellAtTable(page: Page): Promise<void> {
  await goTo(page, 'register')
  await page.type('searchbox', menuSearch.label.ar, 'بيتزا')
  await page.see(common.noMatches.ar)
  // Clears the search, which would otherwise go on hiding the tiles.
  await page.type('searchbox', menuSearch.label.ar, '')
  await page.choose('combobox', cafeRegister.table.ar, TABLE)
  // Seeing the item first shows that the tiles are there; the absence of the cups would prove
  // nothing on an empty screen.
  await page.see(ITEM)
  await page.gone(CUPS)
  await page.click('button', TILE)
  // The item has a required size, so its tile opens the chooser instead of filling the cart
  // directly.
  await page.click('button', `${LARGE} +4.50`)
  await page.click('button', optionChooser.addToCart.ar)

  await page.click('button', cafeRegister.addOn.ar)
  await page.type('textbox', cafeRegister.addOnField.ar, ADD_ON)
  await page.click('button', common.save.ar)
  await page.type('textbox', cafeRegister.note.ar, INTERNAL_NOTE)
  // 18.00 + 4.50; the add-on is a text and costs nothing.
  await page.within('status', common.total.ar).see('22.50')

  // the second clicks fall on the dialog's veil and on a tile, and must do nothing there
  await page.doubleClick('button', cafeRegister.pay.ar, () => page.see(payment.completePayment.ar))
  await page.doubleClick('button', payment.completeSale.ar, () => page.see(INVOICE))
}

/** The sizes are saved at another screen, which replaces the options that the register has loaded. */
async function orderDuringPriceRise(page: Page): Promise<void> {
  const addLarge = async (price: string) => {
    await page.click('button', TILE)
    await page.click('button', `${LARGE} +${price}`)
    await page.click('button', optionChooser.addToCart.ar)
  }
  await addLarge('4.50')
  await page.within('status', common.total.ar).see('22.50')
  // Takes the one group there is and saves it under its own id with a single option at 6, while
  // the cart still holds the option at 4.50.
  await page.evaluate(`desktopApi.modifiers.listGroups().then(([{ id, name }]) =>
    desktopApi.modifiers.saveGroup({ groupId: id, name, options: [{ name: '${LARGE}', price: 6 }] }))`)
  await page.click('button', cafeRegister.pay.ar)
  await page.click('button', payment.completeSale.ar)
  // The sale must be refused, rather than completed at either price, because the chosen option no
  // longer exists.
  await page.see(saleMessages.modifiersUnavailable.ar)
  await page.click('button', common.back.ar)
  // The cart's line refers to the replaced option, so it has to go before the item is added again.
  // The tile must now offer +6.00, although the test hasn't reloaded the page: 18.00 + 6.00 =
  // 24.00.
  await page.click('button', cafeRegister.clear.ar)
  await addLarge('6.00')
  await page.within('status', common.total.ar).see('24.00')
}

/** The text of the last sale's receipt, as the register previews it. */
async function previewReceipt(page: Page): Promise<string> {
  await page.click('button', common.preview.ar)
  // Waits until the invoice number is in the frame; reading its text earlier could return an empty
  // document.
  await page.frame(printing.receiptPreview.ar).see(INVOICE)
  const text = await page.evaluate<string>(
    `document.querySelector('[role=dialog] iframe').contentDocument.body.textContent`,
  )
  await page.press('Escape')
  // The preview has to be gone before the caller goes on, or its dialog would cover the next click
  // and be matched by the next preview.
  await page.gone(printing.receiptPreview.ar)
  return text
}

/**
 * Fetches the first sale in the list and then its full record. It is meant for the moment when one
 * sale exists, before anything else is sold.
 */
async function onlySale(page: Page): Promise<SafeSaleSummary> {
  const saleId = await page.evaluate<string>(
    'desktopApi.sales.listInvoices({}).then(({ items }) => items[0].id)',
  )
  return await page.evaluate(`desktopApi.sales.get('${saleId}')`)
}

/** Through the channels: the register opens no kitchen order. */
async function openKitchenOrder(page: Page, saleId: string): Promise<void> {
  const [table] = await page.evaluate<RestaurantTableSummary[]>('desktopApi.tables.list()')
  // The order is created with its type and table alone. The size and the add-on that the kitchen
  // shows later come from the sale linked to it below.
  const { id } = await page.evaluate<RestaurantOrderSummary>(
    `desktopApi.restaurantOrders.create({ orderType: 'dine-in', tableId: '${table?.id}' })`,
  )
  await page.evaluate(`desktopApi.restaurantOrders.linkSale('${id}', '${saleId}')`)
}
