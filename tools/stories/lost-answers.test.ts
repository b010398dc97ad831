/*
 * Runs a hosted shop in a real browser page whose connection loses answers, and checks that work
 * sent again is booked once. The wrapper from loseFirstAnswers lets a request with a key reach the
 * server, then throws away the first answer for that key, so a step succeeds when the page repeats
 * it under the same key. Where giveUpOnce comes first, the page reports an unanswered request and
 * the user decides what happens next. The helpers share one page and one set of books, so their
 * order matters: invoice numbers, remaining quantities and prices follow from the steps before.
 * booksOf reads the totals before and after, and the expected differences are exact.
 */
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { stockMessages } from '#contract/messages/stock-messages.ts'
import { webFailures } from '#contract/messages/web-failures.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { cash } from '#renderer/cashdesk/cash-labels.ts'
import { products } from '#renderer/catalog/product-labels.ts'
import { inventory } from '#renderer/inventory/inventory-labels.ts'
import { purchases } from '#renderer/procurement/purchase-labels.ts'
import { returnsLabels } from '#renderer/returns/returns-labels.ts'
import { customers } from '#renderer/sales/customers/customer-labels.ts'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { register } from '#renderer/sales/register/register-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { giveUpOnce } from '../window/give-up-once.ts'
import { ADMINISTRATOR, startHostedShop, stockedPage } from '../window/hosted-shop.ts'
import type { Page } from '../window/page.ts'
import { buyAndReturn, DAIRY_PURCHASE } from '../window/shop-buying.ts'
import { sell } from '../window/shop-sales.ts'

const CREATE_RETURN = returnsLabels.createReturn.ar

const NAME = 'Noor Haddad'
const MILK = '6281000000010' // 6.50
const LABNEH = '6281000000012' // 9.00
/** One red pixel. */
const PNG = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8DwHwAFBQIAX8jx0gAAAABJRU5ErkJggg=='

test('what a browser sends again after a lost answer is in the books once, and what is put back is stored', async () => {
  // Both resources are disposed in reverse order when the test ends, even after a failure: the
  // browser first, then the shop it talks to.
  await using shop = await startHostedShop({ folder: temporaryFolder() })
  await using browser = await shop.openBrowser()
  const page = await stockedPage(browser)
  await buyAndReturn(page)
  const customer = { name: NAME, creditLimit: 500 }
  const customerId = await page.evaluate<string>(
    `desktopApi.customers.create(${JSON.stringify(customer)}).then(({ id }) => id)`,
  )
  // Four at 9.00 make the 36 put on credit, well below the limit of 500. This debt is what payDebt
  // later brings down to 16.
  await sell(page, { customerId, goods: { LABNEH: 4 }, payments: [{ method: 'credit', amount: 36 }] })
  await page.reload()
  await page.find('button', getShellRoute('register').label.ar)
  // The books have to be read before the sales below, since the expected counts are differences
  // from this reading.
  const before = await booksOf(page)
  // This replaces the page's fetch, so it has to come after the reload, which would throw the
  // replacement away. The key is taken from the top of the request body or, failing that, from
  // requestKey in the first argument. Requests with neither get their answers as usual.
  await loseFirstAnswers(page)

  await sellAtRegister(page)
  await takeBack(page)
  await payDebt(page)
  await moveCash(page)
  const after = await booksOf(page)
  // Four sales come from sellAtRegister and one return from takeBack. The customer owes 36 - 20 =
  // 16, and the single cash session holds three deposits. Anything booked twice would show here as
  // a higher count, a lower debt or an additional amount.
  expect(after).toEqual({
    sales: before.sales + 4,
    saleReturns: before.saleReturns + 1,
    supplierReturns: before.supplierReturns,
    owed: [16],
    cash: [[20, 50, 50]],
  })

  await returnToSupplier(page)
  // returnToSupplier sends three returns, of 2, 1 and 3 pieces. The repeated attempts in between
  // must not add a fourth.
  const supplierReturns = before.supplierReturns + 3
  // Spreading the earlier reading also demands that sales, debts and cash stay as they were while
  // goods go back to the supplier.
  await expect.poll(() => booksOf(page)).toEqual({ ...after, supplierReturns })
  await countStock(page)
  // This comes last because it leaves the labneh at 10.00, while the register steps count on 9.00.
  await putBack(page)
})

async function sellAtRegister(page: Page): Promise<void> {
  await page.click('button', getShellRoute('register').label.ar)
  await page.see(register.waitingForInput.ar)
  const paying = page.within('dialog', payment.completePayment.ar)
  // Waiting for the total makes sure that the dialog is open with the right amount before Enter
  // confirms it. The invoice is left to the caller to check, because some of these payments get no
  // answer.
  const pay = async (total: string) => {
    await page.press('F4')
    await paying.see(total)
    await page.press('Enter')
  }
  // Two equal sales in a row must become two invoices, so the page may repeat a key for the same
  // sale but not carry it over to the next one. No decision by the cashier is needed here: the
  // repeat brings the answer.
  for (const invoice of ['INV-000004', 'INV-000005']) {
    // Spreading the barcode presses its digits one by one, and Enter ends the entry.
    await page.press(...MILK, 'Enter')
    await pay('6.50')
    await page.see(invoice)
  }

  // the browser has given up: the card was charged, whatever the cashier presses next
  await giveUpOnce(page)
  // The shared pay step would confirm at once, but here the card has to be chosen between F4 and
  // Enter.
  await page.press(...MILK, 'Enter', 'F4')
  await paying.click('button', common.card.ar)
  await page.press('Enter')
  await paying.see(webFailures.unansweredYet.ar)
  await page.press('Escape')
  await page.see(payment.unanswered.ar)
  await page.press('F4')
  await paying.see(payment.sentBefore.ar)
  // No method is chosen this time. The sale was already stored with the card, and the check below
  // proves that the repeat hasn't turned it into a cash payment.
  await page.press('Enter')
  await page.see('INV-000006')
  await page.see(register.waitingForInput.ar)
  // The first item is taken as the latest sale, so this relies on the list starting with the
  // newest invoice.
  const lastPayments = 'desktopApi.sales.listInvoices({}).then(({ items }) => items[0].payments)'
  expect(await page.evaluate(lastPayments)).toMatchObject([{ method: 'card', amount: 6.5 }])

  // or goes back, and sells more: the first sale stands
  await giveUpOnce(page)
  await page.press(...MILK, 'Enter')
  await pay('6.50')
  await paying.see(webFailures.unansweredYet.ar)
  await page.press('Escape')
  await page.see(payment.unanswered.ar)
  // While the sale is unanswered, its line can't be deleted and the page points to clearing
  // instead. F8 then asks for confirmation, which isn't given: the next barcode follows at once
  // and the milk stays in the cart.
  await page.press('Delete')
  await page.see(payment.clearInstead.ar)
  await page.press('F8')
  await page.see(register.confirmClearShortcut.ar)
  await page.press(...LABNEH, 'Enter')
  // The cart now holds 6.50 + 9.00 = 15.50, but the sale was first sent with the milk alone. The
  // answer is therefore the stored invoice of 6.50, and the labneh isn't sold with it. That keeps
  // the number of new sales at four.
  await pay('15.50')
  await page.see(payment.soldEarlier.ar)
  await page.see(`${register.saleCompleted.ar}6.50${register.ofInvoice.ar}INV-000007`)
  await page.see(register.waitingForInput.ar)
  await page.gone(payment.unanswered.ar)
}

async function takeBack(page: Page): Promise<void> {
  await page.click('button', getShellRoute('returns').label.ar)
  await page.within('group', returnsLabels.title.ar).click('button', returnsLabels.tabSales.ar)
  await page.within('row', 'INV-000001').click('button', CREATE_RETURN)
  const form = page.within('dialog', returnsLabels.salesReturnTitle.ar)
  // The name of the box contains the highest quantity that can be returned, so finding it also
  // proves that one piece is still open.
  await form.type('textbox', `زبدة غير مملحة (${common.maxQty.ar} 1)`, '1')
  await form.type('textbox', common.reason.ar, 'عبوة تالفة')
  // The form has to name the card and the amount before Enter, since this is what the cashier
  // hands back.
  await form.see(`${returnsLabels.handBackCard.ar}\n13.50`)
  await page.press('Enter')
  await page.within('row', 'عبوة تالفة').see('13.50')
}

async function payDebt(page: Page): Promise<void> {
  await page.click('button', getShellRoute('customers').label.ar)
  await page.click('button', `${customers.recordPayment.ar} ${NAME}`)
  await page.type('textbox', common.amount.ar, '20')
  await page.press('Enter')
  // 36.00 - 20.00 leaves 16.00. Booked twice, the payment would take the balance below zero.
  await page.within('row', NAME).see('16.00')
}

async function moveCash(page: Page): Promise<void> {
  await page.click('button', getShellRoute('cash').label.ar)
  await page.click('button', cash.openSession.ar)
  // Deposits belong to a session, so one is opened first. Its 100 is part of the closing balance
  // but not of the transactions that readBooks lists.
  await page.type('textbox', cash.openingBalance.ar, '100')
  await page.press('Enter')
  const form = page.within('dialog', cash.recordTransaction.ar)
  const openForm = () => page.click('button', cash.recordTransaction.ar)
  const deposit = async (amount: string) => {
    await form.type('textbox', common.amount.ar, amount)
    await page.press('Enter')
  }
  await openForm()
  await deposit('20')
  await page.within('row', '20.00').see(cash.deposit.ar)

  // the browser has given up, but the deposit is listed; the next one of the same amount is another
  await giveUpOnce(page, 'cash', 'transact')
  await openForm()
  await deposit('50')
  await form.see(webFailures.unansweredYet.ar)
  await page.press('Escape')
  await page.within('row', '50.00').see(cash.deposit.ar)
  await openForm()
  await form.see(common.notYetAnswered.ar)
  // The form still holds the unanswered deposit. Choosing a new entry separates the next 50 from
  // it; otherwise the same amount could be taken for a repeat and be booked once.
  await form.click('button', common.enterNew.ar)
  await deposit('50')
  await page.click('button', cash.closeSession.ar)
  // 100 + 20 + 50 + 50 = 220. A lost second deposit would give 170, a repeated first one 270.
  await page.within('dialog', cash.closeCashSession.ar).see('220.00')
  await page.press('Enter')
  await page.see(cash.noOpenSessionHint.ar)
}

/** A purchase's return carries its key in the payload. */
async function returnToSupplier(page: Page): Promise<void> {
  const toSupplier = page.within('dialog', `${purchases.purchaseReturn.ar} ${DAIRY_PURCHASE}`)
  const openReturns = async () => {
    await page.click('button', getShellRoute('returns').label.ar)
    await page.within('group', returnsLabels.title.ar).click('button', returnsLabels.tabPurchases.ar)
  }
  const openPurchase = () => page.within('row', DAIRY_PURCHASE).click('button', CREATE_RETURN)
  // The quantity left is part of the box's name, so each call also checks what the returns before
  // it have recorded.
  const sendBack = async (left: number, count: number) => {
    await toSupplier.type('textbox', `لبنة (${common.maxQty.ar} ${left})`, String(count))
    await page.press('Enter')
  }
  await openReturns()
  await openPurchase()
  await sendBack(48, 2)
  await page.gone(purchases.purchaseReturn.ar)

  // changed before it is sent again, it stands as it was sent first
  await giveUpOnce(page, 'purchases', 'createReturn')
  await openPurchase()
  await sendBack(46, 1)
  await toSupplier.see(webFailures.unansweredYet.ar)
  // The open form hasn't learned of the first attempt and still offers 46. The 5 typed now isn't
  // recorded: the next form offers 45, which is 46 - 1, and not 41.
  await sendBack(46, 5)
  await toSupplier.see(common.recordedEarlier.ar)
  await page.press('Escape')

  // it is still there after a new sign-in, and Enter sends it again
  await giveUpOnce(page, 'purchases', 'createReturn')
  await openPurchase()
  await sendBack(45, 3)
  await toSupplier.see(webFailures.unansweredYet.ar)
  // The session ends while the return is unanswered and its dialog is open. The dialog is closed
  // before signing in, and the purchase is then opened again from the list.
  await page.evaluate(`desktopApi.auth.logout()`)
  await page.press('Escape')
  await page.type('textbox', 'اسم المستخدم', ADMINISTRATOR.username)
  await page.type('textbox', 'كلمة المرور', ADMINISTRATOR.password)
  await page.press('Enter')
  await openReturns()
  await openPurchase()
  await toSupplier.see(common.notYetAnswered.ar)
  // The quantity isn't typed again: Enter repeats the kept return of 3 pieces.
  await page.press('Enter')
  await page.gone(purchases.purchaseReturn.ar)
}

/** A count that is changed once the stocktake is completed comes too late, and the page says so. */
async function countStock(page: Page): Promise<void> {
  await page.click('button', getShellRoute('inventory').label.ar)
  await page.click('button', inventory.startStocktake.ar)
  // Waiting for this button makes sure that the stocktake is open before countAll looks for it in
  // the list.
  await page.find('button', inventory.completeStocktake.ar)
  // Turning the function into text and calling it there fills in every line as expected, so that
  // the 7 typed below is the one count that may differ.
  await page.evaluate(`(${countAll})()`)
  await giveUpOnce(page, 'inventory', 'completeStocktake')
  await page.click('button', inventory.completeStocktake.ar)
  await page.see(webFailures.unansweredYet.ar)
  await page.type('textbox', `${inventory.counted.ar}: Halloumi`, '7')
  // The first click has already completed the stocktake at the server, so this one can't bring the
  // changed count in. The page must show both that no stocktake is open and that this one was
  // closed.
  await page.click('button', inventory.completeStocktake.ar)
  await page.see(inventory.noOpenStocktake.ar)
  await page.see(stockMessages.stocktakeClosed.ar)
}

/** What was stored without an answer goes back to what it was, when the user has thought better of it. */
async function putBack(page: Page): Promise<void> {
  const photo = join(temporaryFolder(), 'labneh.png')
  writeFileSync(photo, PNG, 'base64')
  await page.click('button', getShellRoute('products').label.ar)
  await page.click('button', `${products.editProductAria.ar} لبنة`)
  const product = page.within('dialog', products.editProduct.ar)
  await giveUpOnce(page, 'products', 'update')
  await product.type('textbox', 'السعر شامل الضريبة', '10')
  await product.upload('اختر صورة', photo)
  // The button to remove the photo appears once the form has taken it in. Saving earlier could
  // send the product without it.
  await product.find('button', 'إزالة')
  await product.click('button', products.saveProduct.ar)
  await product.see(webFailures.unansweredYet.ar)
  // The form is back at the values it was opened with, 9 and no photo, while the server may hold
  // 10 and the photo. The save must still be sent, although nothing seems changed compared with
  // the start.
  await product.type('textbox', 'السعر شامل الضريبة', '9')
  await product.click('button', 'إزالة')
  await product.click('button', products.saveProduct.ar)
  await page.gone(products.editProduct.ar)
  const labneh = `desktopApi.products.list({ search: 'LABNEH' }).then(({ items }) => items[0])`
  expect(await page.evaluate(labneh)).toMatchObject({ sellingPrice: 9, hasImage: false })

  // a form that is given up leaves no old price behind, neither in the list nor for the next form
  await page.click('button', `${products.editProductAria.ar} لبنة`)
  await giveUpOnce(page, 'products', 'update')
  await product.type('textbox', 'السعر شامل الضريبة', '10')
  await product.click('button', products.saveProduct.ar)
  await product.see(webFailures.unansweredYet.ar)
  await product.click('button', common.cancel.ar)
  // Cancelling doesn't undo what the server has stored, so the list has to show 10.00 and not the
  // 9.00 from before.
  await page.within('row', 'LABNEH').see('10.00')

  await page.click('button', getShellRoute('customers').label.ar)
  await page.click('button', `${customers.editCustomer.ar} ${NAME}`)
  const customer = page.within('dialog', customers.editCustomer.ar)
  await giveUpOnce(page, 'customers', 'update')
  await customer.type('textbox', customers.creditLimit.ar, '5000')
  await page.press('Enter')
  await customer.see(webFailures.unansweredYet.ar)
  await customer.type('textbox', customers.creditLimit.ar, '500')
  // This attempt is answered with the note that the earlier one, with 5000, was recorded. It takes
  // the save below to bring the limit back to 500.
  await page.press('Enter')
  await customer.see(common.recordedEarlier.ar)
  await customer.click('button', common.save.ar)
  await page.gone(customers.editCustomer.ar)
  expect(await page.evaluate('desktopApi.customers.list({})')).toMatchObject([{ creditLimit: 500 }])
}

/** Serialized and run in the page, so it must not use outer variables. */
async function countAll() {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { inventory } = desktopApi
  // The first stocktake listed is taken as the open one. Without any, the loop below has no lines
  // and nothing is counted.
  const [open] = await inventory.listStocktakes({})
  for (const { productId, expectedQty } of open?.lines ?? [])
    await inventory.updateStocktakeLine({ stocktakeId: open?.id ?? '', productId, countedQty: expectedQty })
}

/**
 * The function's source is sent to the page and called there, and its result comes back as plain
 * data.
 */
const booksOf = (page: Page) =>
  page.evaluate<Record<'sales' | 'saleReturns' | 'supplierReturns', number>>(`(${readBooks})()`)

/** Serialized and run in the page, so it must not use outer variables. */
async function readBooks() {
  if (!desktopApi) throw new Error('The page has no desktop API')
  // Cash is read as one list of amounts for each session, so a deposit in the wrong session would
  // show as well as one booked twice.
  const { cash, customers, returns, sales } = desktopApi
  const report = await returns.report()
  return {
    sales: (await sales.listInvoices({ kind: 'sale' })).total,
    saleReturns: report.saleReturnCount,
    supplierReturns: report.purchaseReturnCount,
    owed: (await customers.list({})).map(({ balance }) => balance),
    cash: (await cash.list({})).items.map(({ transactions }) => transactions.map(({ amount }) => amount)),
  }
}

/** The server gets every request with a key, and the connection breaks before its first answer. */
const loseFirstAnswers = (page: Page) =>
  page.evaluate(`{
    const connected = fetch
    const lost = new Set()
    globalThis.fetch = async (address, request) => {
      const answer = await connected(address, request)
      const { args, key = args?.[0]?.requestKey } = JSON.parse(request?.body ?? '{}')
      if (!key || lost.has(key)) return answer
      lost.add(key)
      throw new TypeError('Failed to fetch')
    }
  }`)
