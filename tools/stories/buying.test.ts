/*
 * Drives the running application through a retail shop's dealings with one supplier and one
 * customer, and checks the money and stock on the screen along the way. The steps share one
 * database and must run in their given order: the supplier is enrolled before the first purchase,
 * returns and the statement rely on the balances left before them, and the stocktake starts from
 * what the purchases, sales and returns add up to. Document numbers such as PUR-000004 depend on
 * that order too. Keys, clicks and scans go to the window, while the customer and the sales are
 * made without the screens under test.
 */
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { labelOf } from '#contract/messages/message.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { inventory } from '#renderer/inventory/inventory-labels.ts'
import { counting } from '#renderer/inventory/stocktake/stocktake-labels.ts'
import { purchases } from '#renderer/procurement/purchase-labels.ts'
import { newPurchase } from '#renderer/procurement/purchases/new-purchase/new-purchase-labels.ts'
import { suppliers } from '#renderer/procurement/supplier-labels.ts'
import { returnsLabels } from '#renderer/returns/returns-labels.ts'
import { statementLabels } from '#renderer/ui/account-statement-labels.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { fill } from '#renderer/ui/language.ts'
import { startApplication } from '../window/application.ts'
import { scan } from '../window/at-the-register.ts'
import { goTo } from '../window/go-to.ts'
import type { Page } from '../window/page.ts'
import type { Part } from '../window/part.ts'
import { sell } from '../window/shop-sales.ts'
import { stockedShop } from '../window/small-shop.ts'

const SUPPLIER = 'ألبان الوادي'
const MILK = 'حليب كامل الدسم 1 لتر'
const CUSTOMER = 'مطعم الريف'
/**
 * The codes are spread into single key presses and followed by Enter, which is how a scanner's
 * input reaches the window.
 */
const MILK_CODE = '6281000000010'
const HALLOUMI_CODE = '6281000000013'
const BUTTER_CODE = '6281000000014'

test('in the smallest window a shop buys, sends goods back, takes goods back and counts its stock', async () => {
  const folder = temporaryFolder()
  // the paper's Arabic name must arrive even where the system's locale has no UTF-8
  await using application = await startApplication({ folder, track: 'retail', environment: { LC_ALL: 'C' } })
  const page = await stockedShop(application)
  await page.resize(960, 640)

  const paper = join(folder, 'فاتورة.pdf')
  writeFileSync(paper, '%PDF-1.4\n%%EOF\n')

  await enrolSupplier(page)
  await buy(page, paper)
  await sendBackFromPurchases(page)
  await sendBackFromReturns(page)
  await readStatement(page)
  await takeBackFromCustomer(page)
  await countStock(page)
  await correctMistypedPrice(page)
})

/** Registered for VAT, so that the shop may deduct it. */
async function enrolSupplier(page: Page): Promise<void> {
  await goTo(page, 'suppliers')
  await page.click('button', suppliers.newSupplier.ar)
  const form = page.within('dialog', suppliers.createSupplier.ar)
  await form.choose('combobox', 'التسجيل الضريبي', 'مسجل ضريبيًا')
  const card = {
    [common.name.ar]: SUPPLIER,
    'الاسم القانوني': 'شركة ألبان الوادي',
    'الرقم الضريبي': '300456789100003',
    المدينة: 'الرياض',
    الحي: 'السلي',
    الشارع: 'طريق الخرج',
    'رقم المبنى': '3120',
    'الرمز البريدي': '14322',
    'الرقم الإضافي': '6654',
  }
  // Object.entries keeps the order in which these text keys are written, so the card is filled in
  // from the name down to the additional number.
  for (const [field, text] of Object.entries(card)) await form.type('textbox', field, text)
  await form.click('button', common.create.ar)
  // Nothing is owed before the first purchase; the later balances of 136.90, 113.90 and 95.50
  // start from this zero.
  await page.within('row', SUPPLIER).see('0.00')
}

/** 96.00 + 50.00 + 60.00 and 30.90 of VAT make 236.90, of which 100.00 are paid. */
async function buy(page: Page, paper: string): Promise<void> {
  await goTo(page, 'purchases')
  await page.click('button', purchases.newPurchase.ar)
  const form = page.within('dialog', purchases.completePurchase.ar)
  await form.click('combobox', common.supplier.ar)
  await page.press('Enter') // by habit: it must not choose the first supplier
  // The prompt to select a supplier is still there, which proves that the Enter above chose none.
  await form.see(purchases.selectSupplier.ar)
  await form.choose('combobox', common.supplier.ar, SUPPLIER)
  await page.press(...BUTTER_CODE, 'Enter') // with the focus still on the supplier
  // The scan must have added butter although the supplier field had the focus. The line goes
  // again, because butter isn't part of the totals below.
  await form.within('listitem', 'BUTTER-2').click('button', newPurchase.removeLine.ar)
  await form.type('textbox', 'رقم فاتورة المورد الأصلية', 'GV-204')
  // One line without recoverable VAT stands between two with it. That choice changes what may be
  // deducted, not what the supplier is owed, so all three lines count in the 30.90 of VAT: 15% of
  // 206.00.
  for (const [sku, quantity, price, recovery] of [
    ['MILK-1L', '24', '4', newPurchase.fullyRecoverable],
    ['LABNEH', '10', '5', newPurchase.notRecoverable],
    ['HALLOUMI', '6', '10', newPurchase.fullyRecoverable],
  ] as const) {
    await form.type('combobox', purchases.searchProducts.ar, sku)
    await page.press('Enter')
    const line = form.within('listitem', sku)
    await line.type('textbox', common.qty.ar, quantity)
    await line.type('textbox', common.price.ar, price)
    await line.choose('combobox', newPurchase.recovery.ar, recovery.ar)
  }
  // Runs before the totals are read, so that a scanned digit that slipped into a price or quantity
  // would show up in them.
  await scanByMistake(page, form)
  await form.see(`${common.tax.ar}\n30.90\n${common.total.ar}\n236.90`)
  await form.type('textbox', purchases.paymentAmount.ar, '100')
  // a slip: Enter doesn't send the form, and Escape loses nothing of it
  await page.press('Enter', 'Escape')
  // The dialog has closed on Escape. It is opened again below and completed without retyping
  // anything, so the row's 236.90 and 100.00 prove that the draft was kept.
  await page.gone(purchases.completePurchase.ar)
  await page.click('button', purchases.newPurchase.ar)
  // The paper is attached to the reopened draft, and its name must appear before the purchase is
  // completed.
  await form.upload('مستندات المورد الأصلية (PDF، PNG، JPG، XML)', paper)
  await form.see('فاتورة.pdf')
  await form.click('button', purchases.completePurchase.ar)
  // Total, paid and still owed: 236.90 − 100.00 = 136.90.
  await page.within('row', 'PUR-000001').see('236.90\n100.00\n136.90')

  await page.click('button', `${common.preview.ar} PUR-000001`)
  // The paper has 15 bytes and is expected to show as 1 KB, not as 0 KB. Finding its name here
  // also shows that it was stored with the purchase.
  await page.within('dialog', purchases.purchaseInvoicePreview.ar).find('button', 'فاتورة.pdf (1 KB)')
  await page.press('Escape')
}

/** Scans without a pause, from a price field on: none is lost, and none becomes a price or a quantity. */
async function scanByMistake(page: Page, form: Part): Promise<void> {
  // The first code belongs to a product of the shop, the second to none. Butter is scanned on both
  // sides of the unknown code, so the scan after a failed lookup is tested as well.
  const [butter, unknown] = [BUTTER_CODE, '4000000000006']
  await form.within('listitem', 'HALLOUMI').click('textbox', common.price.ar)
  await page.press(...[butter, unknown, butter].flatMap(scan))
  const line = form.within('listitem', 'BUTTER-2')
  // The two butter scans fall on one line and raise its quantity: 2 × 6.75 = 13.50. The next scan
  // makes it 3 × 6.75 = 20.25, and the butter typed by hand makes it 4 × 6.75 = 27.00.
  await line.see('13.50')
  await form.see(`${newPurchase.notAdded.ar} ${unknown}`)
  await form.within('alert', unknown).click('button', common.close.ar)
  await page.press(...scan(butter))
  await line.see('20.25')
  // goods whose code is unknown can be typed at once
  await page.press(...scan(unknown))
  // Focus moves only after the lookup has failed, so it is polled. Typing sooner could send the
  // letters of "butter" to another field.
  await expect.poll(() => page.evaluate('document.activeElement.ariaLabel')).toBe(purchases.searchProducts.ar)
  await page.typeByHand(...'butter', 'Enter')
  await line.see('27.00')
  // The second scan of the unknown code has raised the alert again, so it has to be closed a
  // second time.
  await form.within('alert', unknown).click('button', common.close.ar)
  // Without this the butter's 27.00 would be in the purchase, and the expected 236.90 would be
  // wrong.
  await line.click('button', newPurchase.removeLine.ar)
}

/** 2 of the 6 halloumi: 23.00. */
async function sendBackFromPurchases(page: Page): Promise<void> {
  const title = `${purchases.purchaseReturn.ar} PUR-000001`
  // The dialog isn't open yet: a part is looked up when it is used, so the same handle also serves
  // after the form was closed and opened again.
  const form = page.within('dialog', title)
  await page.click('button', title)
  await form.click('button', returnsLabels.createReturn.ar)
  // Without a quantity the return is refused and the form stays open.
  await form.see(purchases.enterReturnQuantity.ar)
  await form.type('textbox', quantityOf('Halloumi', 6), '2')
  // closed and opened again, the form has its quantity still
  await form.click('button', common.cancel.ar)
  await page.click('button', title)
  await form.type('textbox', 'سبب الإرجاع', 'عبوات منتفخة')
  await page.press('Enter')
  // 2 × 10.00 and 15% of VAT make 23.00. The return lowers what is owed, 136.90 − 23.00 = 113.90,
  // and leaves the purchase's total and the paid amount as they were.
  await page.within('row', 'PUR-000001').see('236.90\n100.00\n113.90')
}

/** 4 of the 24 milk: 18.40. */
async function sendBackFromReturns(page: Page): Promise<void> {
  await goTo(page, 'returns')
  // The return is numbered 2 because it shares one running number with the purchase PUR-000001.
  // The reason typed with it appears in its row.
  await page.within('row', 'PUR-RET-000002').see(`PUR-000001\n${SUPPLIER}\nسامي الحربي\nعبوات منتفخة\n23.00`)
  await page.within('group', returnsLabels.title.ar).click('button', returnsLabels.tabPurchases.ar)
  await page.click('button', returnsLabels.createReturn.ar)
  const form = page.within('dialog', `${purchases.purchaseReturn.ar} PUR-000001`)
  // Two of the six halloumi have gone back already, so the field must offer 4 at most.
  await form.find('textbox', quantityOf('Halloumi', 4))
  await form.type('textbox', quantityOf(MILK, 24), '4')
  // No reason is entered here, and the return is accepted all the same; a return from a customer,
  // further down, is refused without one.
  await page.press('Enter')
  // Both returns together: 23.00 + 18.40 = 41.40.
  await page.see(`${returnsLabels.purchaseReturnTotal.ar}\n41.40`)
}

/**
 * Compares the supplier's balance in the list with the statement, which must end at the same
 * amount: 236.90 − 100.00 − 23.00 − 18.40 = 95.50.
 */
async function readStatement(page: Page): Promise<void> {
  await goTo(page, 'suppliers')
  await page.within('row', SUPPLIER).see('95.50')
  await page.click('button', `${suppliers.viewSupplier.ar} ${SUPPLIER}`)
  const account = page.within('dialog', SUPPLIER)
  await account.click('button', suppliers.statement.ar)
  // The return fills one of the two amount columns and leaves a dash in the other; 113.90 is the
  // balance right after it, before the second return.
  await account.within('row', 'PUR-RET-000002').see('—\n23.00\n113.90')
  await account.see(`${statementLabels.closingBalance.ar}\n95.50`)
  await page.press('Escape')
}

/** Of 4 labneh at 9.00 and 2 butter at 13.50, bought on account, 2 labneh come back. */
async function takeBackFromCustomer(page: Page): Promise<void> {
  const { id: customerId } = await page.evaluate<{ id: string }>(
    `desktopApi.customers.create({ name: '${CUSTOMER}', creditLimit: 500 })`,
  )
  // 4 × 9.00 + 2 × 13.50 = 63.00, all of it owed by the customer and well within the limit of 500.
  await sell(page, {
    customerId,
    goods: { LABNEH: 4, 'BUTTER-2': 2 },
    payments: [{ method: 'credit', amount: 63 }],
  })
  // A sale without a customer. It gives the search below something to filter out, and it takes the
  // one milk that the stocktake's sum leaves off.
  await sell(page, { goods: { 'MILK-1L': 1 }, payments: [{ method: 'card', amount: 6.5 }] })

  await goTo(page, 'returns')
  const tabs = page.within('group', returnsLabels.title.ar)
  await tabs.click('button', returnsLabels.tabSales.ar)
  await page.within('row', 'INV-000002').see(common.walkIn.ar)
  await page.type('searchbox', returnsLabels.searchInvoiceCustomer.ar, 'الريف')
  await page.press('Enter')
  // Waits until the walk-in's sale has left the list, so that the button clicked next belongs to
  // INV-000001.
  await page.gone('INV-000002')
  await page.click('button', returnsLabels.createReturn.ar)

  const form = page.within('dialog', `${returnsLabels.salesReturnTitle.ar} INV-000001`)
  await form.click('button', returnsLabels.createReturn.ar)
  await form.see(returnsLabels.selectLineToReturn.ar)
  await form.type('textbox', quantityOf('لبنة', 4), '2')
  await form.click('button', returnsLabels.createReturn.ar)
  await form.see(returnsLabels.returnReasonRequired.ar)
  await page.typeByHand(...'طلب زائد') // the focus has gone there
  await form.type('textbox', quantityOf('لبنة', 4), '5')
  await page.press('Enter')
  // 5 is more than the 4 sold, so the form names the product and makes no return.
  await form.see(labelOf(saleMessages.returnAboveSold, 'لبنة').ar)
  // nobody confirms amounts that aren't shown yet
  await form.type('textbox', quantityOf('لبنة', 4), '1')
  await form.see(`${returnsLabels.handBackCredit.ar}\n9.00`)
  // The function's source is placed in the page and called there with '3'. It relies on the
  // quantity field still having the focus from the typing above. The form shows 9.00 for one piece
  // when 3 are submitted, so it must refuse.
  await page.evaluate(`(${correctAndSubmitInPage})('3')`)
  await form.see(returnsLabels.refundUnseen.ar)
  // 2 of 4, so that a second return would be accepted: the second Enter must make none
  await form.type('textbox', quantityOf('لبنة', 4), '٢')
  // Waits for 2 × 9.00 to be shown; submitting sooner would be refused again as an amount not yet
  // seen. The quantity was typed as an Arabic digit.
  await form.see(`${returnsLabels.handBackCredit.ar}\n18.00`)
  await page.press('Enter', 'Enter')
  // One return gives 18.00; a second one from the repeated Enter would have made it 36.00.
  await page.see(`${returnsLabels.saleReturnTotal.ar}\n18.00`)
  await page.find('button', returnsLabels.printNote.ar)
  await tabs.click('button', returnsLabels.tabHistory.ar)
  await page.within('row', 'INV-RET-000003').see(`INV-000001\n${CUSTOMER}\nسامي الحربي\nطلب زائد\n18.00`)

  // the refund went to the account unasked
  await goTo(page, 'customers')
  // 63.00 on account less the refunded 18.00.
  await page.within('row', CUSTOMER).see('45.00')
}

/**
 * The accessible name of a product's count field. It serves both to find the field and to tell
 * which one has the focus.
 */
const countOf = (product: string) => `${inventory.counted.ar}: ${product}`

/**
 * Scans a code and waits until the focus is in that product's count field. Keys sent before that
 * would land in the field that had the focus until then.
 */
async function scanToCount(page: Page, code: string, product: string): Promise<void> {
  await page.press(...code, 'Enter')
  await expect.poll(() => page.evaluate('document.activeElement.ariaLabel')).toBe(countOf(product))
}

/**
 * Expects the name and its figures side by side in the row. The closing line break ends the last
 * figure, so that an expected 3 isn't found at the start of 38.
 */
const seeOnHand = (page: Page, name: string, figures: string) =>
  page.within('row', name).see(`${name}\n${figures}\n`)

/** The shelves hold one halloumi less and three milk more than all of the above has left. */
async function countStock(page: Page): Promise<void> {
  await goTo(page, 'inventory')
  await seeOnHand(page, MILK, '67') // 48 + 24 − 4 − 1
  await seeOnHand(page, 'لبنة', '38') // 30 + 10 − 4 + 2
  await seeOnHand(page, 'Halloumi', '4\n5\n40.00') // with its minimum and its value, which holds no deducted VAT

  await page.click('button', inventory.startStocktake.ar)
  await page.find('textbox', countOf('Halloumi'))
  await scanToCount(page, HALLOUMI_CODE, 'Halloumi')
  // The 3 isn't confirmed with Enter. The milk is scanned while the focus is still in this field,
  // and the scan must neither change the 3 nor lose it.
  await page.typeByHand('3', 'End')
  await scanToCount(page, MILK_CODE, MILK)
  // Three more than the 67 on record.
  await page.press('7', '0', 'Enter')
  await page.see(fill(counting.progress.ar, { count: 2, total: 5 }))
  // a second stocktake, started by mistake, says where the first is and gives it back with its counts
  await page.click('searchbox', inventory.searchSkuName.ar)
  await page.click('button', inventory.startStocktake.ar)
  await page.see('عمليات جرد أقدم ما زالت مفتوحة: 1')
  await page.click('button', common.cancel.ar)
  await page.see(fill(counting.progress.ar, { count: 2, total: 5 }))
  await page.click('textbox', countOf('لبنة'))
  await page.press('Enter') // the labneh is as proposed, and so are the two at the top
  // Two products are left after the halloumi, the milk and the labneh. The button leads to the
  // first of them, and an Enter for each accepts the proposed quantity, which brings the progress
  // to 5 of 5.
  await page.click('button', counting.nextUncounted.ar)
  await page.press('Enter', 'Enter')
  await page.see(fill(counting.progress.ar, { count: 5, total: 5 }))
  await page.click('button', inventory.completeStocktake.ar)
  await page.see(inventory.noOpenStocktake.ar)

  await page.within('group', inventory.title.ar).click('button', inventory.tabStock.ar)
  // Completing the stocktake has turned the counts into the stock: the milk rises from 67 to 70,
  // the labneh stays, and the halloumi falls to 3, worth 3 × 10.00.
  await seeOnHand(page, MILK, '70')
  await seeOnHand(page, 'لبنة', '38')
  await seeOnHand(page, 'Halloumi', '3\n5\n30.00')
}

/** 100 halloumi at 100.00, sent back whole and entered again at 10.00: that is what all 103 are worth. */
async function correctMistypedPrice(page: Page): Promise<void> {
  await goTo(page, 'purchases')
  await buyHalloumi(page, '100')
  // The purchase and the two returns before it have used the numbers 1 to 3.
  const title = `${purchases.purchaseReturn.ar} PUR-000004`
  await page.click('button', title)
  await page.within('dialog', title).type('textbox', quantityOf('Halloumi', 100), '100')
  await page.press('Enter')
  // 100 × 100.00 and 15% of VAT make 11,500.00. Nothing was paid, and after the full return
  // nothing is owed.
  await page.within('row', 'PUR-000004').see('11,500.00\n0.00\n0.00')
  await buyHalloumi(page, '10')
  await goTo(page, 'inventory')
  // 3 × 10.00 + 100 × 10.00 = 1,030.00. The return has to take out the goods at the price they
  // came in at: at the average of 10,030 / 103, about 97.38, the three pieces left would be worth
  // about 292 instead of 30.
  await seeOnHand(page, 'Halloumi', '103\n5\n1,030.00')
}

/**
 * Buys 100 halloumi at the given price and pays nothing. The purchases screen must be open. Both
 * calls use the same supplier invoice number, which must be accepted again once the first purchase
 * has been sent back. It returns after the dialog has gone, so that the caller's next click
 * reaches the screen behind it.
 */
async function buyHalloumi(page: Page, price: string): Promise<void> {
  await page.click('button', purchases.newPurchase.ar)
  const form = page.within('dialog', purchases.completePurchase.ar)
  await form.choose('combobox', common.supplier.ar, SUPPLIER)
  await form.type('textbox', 'رقم فاتورة المورد الأصلية', 'GV-205')
  await form.type('combobox', purchases.searchProducts.ar, 'HALLOUMI')
  await page.press('Enter')
  const line = form.within('listitem', 'HALLOUMI')
  await line.type('textbox', common.qty.ar, '100')
  await line.type('textbox', common.price.ar, price)
  await line.choose('combobox', newPurchase.recovery.ar, newPurchase.fullyRecoverable.ar)
  await form.click('button', purchases.completePurchase.ar)
  await page.gone(purchases.completePurchase.ar)
}

/** Faster than the service is asked again; it is serialized, so it must not use outer variables. */
async function correctAndSubmitInPage(quantity: string): Promise<void> {
  const field = document.activeElement
  if (!(field instanceof HTMLInputElement)) throw new Error('No field has the focus')
  // Calling the prototype's setter gets past a value property that a UI library may have put on
  // the element itself; the bubbling input event then reports the change as typing would.
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field, quantity)
  field.dispatchEvent(new Event('input', { bubbles: true }))
  // Gives the page one turn to take in the new quantity before the form is submitted, too short
  // for the service's answer to be awaited.
  await new Promise(resolve => setTimeout(resolve))
  field.form?.requestSubmit()
}

/**
 * The label contains the largest quantity that may be returned, so finding a field by it also
 * checks that limit.
 */
const quantityOf = (product: string, maximum: number) => `${product} (${common.maxQty.ar} ${maximum})`
