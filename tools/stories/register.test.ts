/*
 * Plays whole spells at the register through the window, by keys, scans and clicks, and compares
 * what the screen shows with the invoices stored behind it. Each test starts its own application
 * on a fresh temporary folder, so its stock, customers and invoices are its own. Within a test the
 * steps build on one another: the cart, the missed codes and the focus that one step leaves are
 * where the next begins, so a step can't be moved or dropped alone. Totals are read from the
 * status region, sales from the page's desktopApi, and a few helpers travel into the page as
 * source text.
 */
import { expect, test } from 'vitest'
import type { SafeCustomerSummary } from '#contract/customers.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import type { SaleInvoiceListResult } from '#contract/sales.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { auth } from '#renderer/access/auth-labels.ts'
import { cartLimits } from '#renderer/sales/cart/cart-limits.ts'
import { buyerLabels } from '#renderer/sales/customers/buyer-fields.tsx'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import { buyerProblems } from '#renderer/sales/register/business-buyer.ts'
import { register } from '#renderer/sales/register/register-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { startApplication } from '../window/application.ts'
import { chooseCustomer, scan } from '../window/at-the-register.ts'
import type { Page } from '../window/page.ts'
import { COMPANY, tradeForADay } from '../window/shop-sales.ts'
import { OWNER, signIn, stockedShop } from '../window/small-shop.ts'

/**
 * The expected totals below are sums of these prices, so a price changed in the stock has to be
 * followed through every sum.
 */
const MILK = '6281000000010' // 6.50
const YOGHURT = '6281000000011' // 21.95
const LABNEH = '6281000000012' // 9.00
const HALLOUMI = '6281000000013' // 18.75
/**
 * Capitals, a hyphen, small letters and a digit: scanned through an Arabic keyboard layout, the
 * code must still come out exactly like this to be found.
 */
const DATES = 'DATE-box7' // 30.00

test('a cashier sells by keyboard alone, in Arabic, in the smallest window', async () => {
  // Disposed of when the test's block ends, also when an expectation fails on the way.
  await using application = await startApplication({ folder: temporaryFolder(), track: 'retail' })
  const page = await stockedShop(application)
  await page.evaluate(`(${stockDates})('${DATES}')`)
  await startShiftAs(page, 'huda')
  await page.resize(960, 640)
  const dialog = page.within('dialog', payment.completePayment.ar)
  const amount = () => page.evaluate('document.activeElement.value')

  // in one go: "+" must meet the line scanned before it, and F4 must find all three
  await page.press(...scan(MILK), ...scan(YOGHURT), '+', ...scan(LABNEH), 'F4')
  // 6.50 + 2 × 21.95 + 9.00: the plus doubles the yoghurt, which was the last line when it was
  // pressed.
  await dialog.see('59.40')
  // The amount field has the focus here, so a scan that wasn't caught would leave its digits in
  // the amount.
  await page.press(...scan(MILK))
  await dialog.see(payment.scanDuringPayment.ar)
  expect(await amount()).toBe('59.40')
  // The first digit replaces the proposed 59.40. Three steps to the left put the caret between 2
  // and 500, where the Arabic comma separates thousands and the 7 goes in behind it: 27500.
  await page.typeByHand(...'2500', 'ArrowLeft', 'ArrowLeft', 'ArrowLeft', '،', '7')
  expect(await amount()).toBe('27500')
  // The comma is judged by the digits that follow it. With three it separates thousands, so ١،٥٠٠
  // is 1500; once Backspace leaves two, the same comma is a decimal point and the amount is 1.50.
  await page.typeByHand('Control+a', ...'١،٥٠٠')
  expect(await amount()).toBe('1500')
  await page.typeByHand('Backspace')
  expect(await amount()).toBe('1.50')
  await page.typeByHand('0', 'Control+z')
  expect(await amount()).toBe('1.50')
  // back to the first amount, and not into the barcode field behind
  await page.typeByHand(...Array<string>(20).fill('Control+z'))
  expect(await amount()).toBe('59.40')
  // On the register Delete removes a line and F8 pressed twice clears the cart; behind the open
  // dialog both must do nothing. Tab returns to the amount, 70 replaces it, and 70 − 59.40 gives
  // 10.60 in change.
  await page.press('Shift+Tab', 'Delete', 'F8', 'F8', 'Tab', ...'70')
  await dialog.see('10.60')
  // A hurried cashier presses more than once, and still one sale may come of it; the list at the
  // end of the test would show a second.
  await page.press('Enter', 'Enter', 'Enter')
  await page.see(`${register.saleCompleted.ar}59.40${register.ofInvoice.ar}INV-000001`)
  await page.see(register.waitingForInput.ar)

  // the next customer, with no key between
  await page.scanInArabic(DATES)
  await seeTotal(page, '30.00')
  // The unknown code adds nothing, the labneh is added and deleted again, and the milk joins the
  // dates: 30.00 + 6.50. ArrowUp then makes the dates the current line, so that the quantity typed
  // next is theirs: 3 × 30.00 + 6.50 = 96.50.
  await page.press(...scan('404404404'), ...scan(LABNEH), 'Delete', ...scan(MILK), 'ArrowUp')
  await seeTotal(page, '36.50')
  const missed = page.within('alert', register.noProductBarcode.ar)
  await missed.see('404404404')
  await page.press('Tab', '3')
  await seeTotal(page, '96.50')
  // Makes 30000 of the 3. The quantity is refused and the line counts one pack again, hence 36.50.
  await page.press(...'0000')
  await page.see(cartLimits.quantity.ar)
  await seeTotal(page, '36.50')
  await page.press('Control+a', '2', 'End')
  // The dates must stay at 2 and the labneh become a line of its own: 2 × 30.00 + 6.50 + 9.00 =
  // 75.50.
  await page.press(...scan(LABNEH)) // into the quantity field
  await seeTotal(page, '75.50')
  const labnehSku = 'labneh'
  // Delete takes the labneh off again, which leaves 66.50. Two yoghurts add 43.90, the labneh
  // found by its SKU 9.00 and the last code 13.50, together 132.90.
  await page.press('Delete', ...scan(YOGHURT), ...scan(YOGHURT), ...scan(labnehSku), ...scan('6281000000014'))
  await seeTotal(page, '132.90')
  await page.press(...scan('6281000000013'), ...scan('505505505'))
  await missed.see('505505505')
  // By now the cart has more lines than before and a notice above it, in the smallest window. The
  // layout may take a moment to settle, so it is polled.
  await expect.poll(() => page.evaluate(`(${outOfSight})()`)).toEqual([])
  await page.press('F7')
  await dialog.see('151.65')
  await dialog.see(payment.cardPaymentNote.ar)
  await page.press('Enter')
  await page.see('INV-000002')

  // the goods without a known code are still on the counter
  await missed.see('404404404')
  // A new sale mustn't wipe the notice of the last one, and the second Escape, which finds no
  // dialog to close, mustn't either. Only Escape after F2, from the barcode field, sets the codes
  // aside.
  await page.press(...scan(MILK), 'F4')
  await dialog.see('6.50')
  await page.press('Escape', 'Escape') // once too often
  await page.gone(payment.completePayment.ar)
  await missed.see('505505505')
  await page.press('F2', 'Escape')
  await page.gone(register.noProductBarcode.ar)

  // The first F8 merely asks, so the total has to stand until the key is pressed again.
  await page.press('F8')
  await page.see(register.confirmClearShortcut.ar)
  await page.see(register.clearCancelShortcut.ar)
  await seeTotal(page, '6.50')
  await page.press('F8', 'F8', 'F4')
  await page.see(register.addProductFirst.ar)

  // An array must match in length too, so this also proves that the cancelled payment and the
  // cleared cart left no invoice.
  expect(await salesOf(page)).toMatchObject([
    { total: 151.65, payments: [{ method: 'card', amount: 151.65 }] },
    { total: 59.4, change: 10.6, payments: [{ method: 'cash', amount: 70 }] },
  ])
})

test("a cashier sells on account, and one customer's VAT number never reaches another", async () => {
  await using application = await startApplication({ folder: temporaryFolder(), track: 'retail' })
  const page = await stockedShop(application)
  // Brings in customers and earlier sales, which is why this test looks at the newest invoices
  // instead of the whole list.
  await tradeForADay(page)
  await page.evaluate('desktopApi.shifts.updateSettings({ requireShiftForSales: true })')
  await signIn(page, 'huda')
  await page.see(register.shiftRequiredModule.ar)
  // Goods can be scanned without a shift, but not paid for. The sign-in and reload that follow
  // leave this milk behind: the cart below starts at one pack, 6.50.
  await page.press(...scan(MILK), 'F4')
  await page.see(register.shiftRequired.ar)
  await startShiftAs(page, 'huda')
  const dialog = page.within('dialog', payment.completePayment.ar)

  await page.type('combobox', register.productSearch.ar, 'MILX')
  await page.press('Enter')
  await page.within('alert', register.noMatchingProduct.ar).see('MILX')
  await page.typeByHand('Backspace', 'K')
  await page.press('Enter', 'Enter')
  await seeTotal(page, '6.50')
  await page.gone(register.noMatchingProduct.ar)
  // Arabic digits for 100, which makes 650.00: above Layla's limit of 500, and enough to test
  // paying in part.
  await page.type('textbox', `${common.qty.ar}: حليب كامل الدسم 1 لتر`, '١٠٠')
  await page.click('checkbox', register.businessBuyer.ar)
  await page.press('F4')
  await page.see(register.newBuyerForbidden.ar)
  await page.click('checkbox', register.businessBuyer.ar)
  await page.click('button', common.credit.ar)
  await page.click('combobox', common.customer.ar)
  await page.see(COMPANY)
  // The list is open, but nothing in it has been picked out with the arrows, so Enter must choose
  // nobody and the sale on account still lacks its customer.
  await page.press('Enter', 'F2', 'F4')
  await page.see(register.creditCustomerRequired.ar)
  await page.press('Enter') // by habit: it must not choose the first customer
  expect(await page.evaluate('document.activeElement.role')).toBe('combobox')
  await chooseCustomer(page, COMPANY)
  await page.see('310122393500003')
  // A change to the stored details of a customer, which a cashier may not make. It is refused when
  // the sale is completed, not while typing.
  await page.type('textbox', buyerLabels.city.ar, 'جدة')
  await page.click('combobox', common.customer.ar)
  await page.see('Layla')
  await page.press('Enter') // keeps the company and its city
  await page.gone('Layla')
  await page.press('F4')
  await dialog.click('button', payment.completeSale.ar)
  await dialog.see(saleMessages.buyerChangeForbidden.ar)
  await page.press('Escape')
  // The box for a business buyer stays ticked, yet the company's number must go with the company.
  // Layla has none, so the payment is held up for it.
  await chooseCustomer(page, 'Layla')
  await page.gone('310122393500003')
  await page.press('F4')
  await page.see(buyerProblems.vatNumber.ar)

  // a refusal keeps the dialog and the cart: her limit is 500
  await page.click('checkbox', register.businessBuyer.ar)
  await page.press('F4')
  await dialog.see(`${payment.onAccountOf.ar}\nLayla`)
  await page.press('Enter')
  await dialog.see(saleMessages.creditLimit.ar)
  await page.press('Escape')
  await seeTotal(page, '650.00')

  // the cashier may not change customers, and needn't
  await chooseCustomer(page, COMPANY)
  // F7 proposes the whole sum by card, so 0.00 is left on account. A card payment of zero is
  // refused, since it would be no card payment.
  await page.press('F7')
  await dialog.see(`${payment.onAccount.ar}\n0.00`)
  await page.press('0', 'Enter')
  await dialog.see(payment.nothingByCard.ar)
  await dialog.click('button', common.cash.ar)
  // 650.00 − 150 leaves 500.00 on account. The sale going through also shows that the city typed
  // earlier didn't come back with the company.
  await dialog.type('textbox', payment.amountReceived.ar, '150')
  await dialog.see('500.00')
  await page.press('Enter')
  await page.see(register.saleCompleted.ar)
  const [sale] = await salesOf(page)
  expect(sale).toMatchObject({
    customer: { name: COMPANY },
    invoiceKind: 'standard',
    payments: [
      { method: 'cash', amount: 150 },
      { method: 'credit', amount: 500 },
    ],
  })

  // whoever leaves without buying leaves nothing to the next customer
  await page.press(...scan(MILK))
  await page.click('button', common.credit.ar)
  await chooseCustomer(page, 'Layla')
  // Deleting the only line empties the cart, and with it go Layla and the sale on account. The
  // dialog therefore offers change, as for cash.
  await page.press('Delete', ...scan(LABNEH), 'F4')
  await dialog.see(payment.changeLabel.ar)
  await page.press('Enter')
  await page.see(`${register.saleCompleted.ar}9.00`)

  // on account, but by card: she owes nothing
  await page.press(...scan(YOGHURT))
  await page.click('button', common.credit.ar)
  await chooseCustomer(page, 'Layla')
  await page.press('F4')
  await dialog.see('21.95')
  // The sale type stays credit although the card pays it in full; what she owes follows from the
  // payments.
  await dialog.click('button', common.card.ar)
  await page.press('Enter')
  await page.see(`${register.saleCompleted.ar}21.95`)
  const [byCard, toNobody] = await salesOf(page)
  expect(byCard).toMatchObject({ saleType: 'credit', payments: [{ method: 'card', amount: 21.95 }] })
  expect(toNobody).toMatchObject({ saleType: 'cash', customer: null, total: 9 })
  await page.click('button', payment.viewInvoice.ar)
  await page.within('dialog', `${byCard?.invoiceNumber}`).see('21.95')
})

test('an owner gives discounts to a new business buyer, and is warned of expired goods', async () => {
  await using application = await startApplication({ folder: temporaryFolder(), track: 'retail' })
  const page = await stockedShop(application)
  // A date long past, so the dates are expired on whatever day the test runs. The warning doesn't
  // keep them out of the cart.
  await page.evaluate(`(${stockDates})('${DATES}', '2020-01-01')`)
  await page.click('button', getShellRoute('register').label.ar)
  await page.see(register.waitingForInput.ar)

  await page.press(...scan(DATES))
  await page.within('alert', 'منتهي الصلاحية').see('تمر')
  await page.click('textbox', `${common.discount.ar}: تمر`)
  // End after each key moves the caret as a person might, so the field must bear a half-typed 2.
  // without rewriting it. With 5 off the whole sale the total is 30.00 − 2.50 − 5.00 = 22.50.
  for (const key of '2.50') await page.press(key, 'End')
  await page.click('textbox', register.saleDiscount.ar)
  await page.press('5', 'End')
  await seeTotal(page, '22.50')
  await page.press(...scan(MILK)) // into the discount field
  await seeTotal(page, '29.00')

  await page.click('checkbox', register.businessBuyer.ar)
  const details = {
    'اسم المنشأة المشترية': 'Dune Hotels',
    'الرقم الضريبي (15 رقمًا)': '300000000000003',
    الشارع: 'Corniche',
    'رقم المبنى (4 أرقام)': '1234',
    'الرمز البريدي (5 أرقام)': '23412',
    الحي: 'Shati',
    المدينة: 'Jeddah',
  }
  for (const [field, text] of Object.entries(details)) await page.type('textbox', field, text)
  // The second click lands outside the dialog that the first one opened and mustn't close it:
  // Enter has to find it there.
  await page.evaluate(`(${payByDoubleClick})('${register.payShortcut.ar}')`)
  await page.press('Enter')
  await page.see(register.saleCompleted.ar)

  // the next walk-in gets no tax invoice of that company, nor of one whose cart was cleared
  await page.gone(buyerLabels.vatNumber.ar)
  // Ticked for somebody who then leaves: F8, and later deleting the last line, must each take the
  // buyer's box and the discount back. The last sale is therefore a simplified invoice of 6.50
  // with nobody's name.
  await page.click('checkbox', register.businessBuyer.ar)
  await page.see(buyerLabels.vatNumber.ar)
  await page.press('F8', ...scan(LABNEH))
  await seeTotal(page, '9.00')
  await page.type('textbox', register.saleDiscount.ar, '2')
  await seeTotal(page, '7.00')
  await page.press('F2', 'Delete', ...scan(MILK), 'F4')
  await page.click('button', payment.completeSale.ar)
  await page.see('INV-000002')
  expect(await salesOf(page)).toMatchObject([
    { total: 6.5, customer: null, invoiceKind: 'simplified' },
    { total: 29, discount: 7.5, invoiceKind: 'standard' },
  ])
  // Selling to the new buyer has stored them as a customer, once, with the field that wasn't
  // filled in as null.
  expect(await page.evaluate<SafeCustomerSummary[]>('desktopApi.customers.list({})')).toMatchObject([
    { name: 'Dune Hotels', vatNumber: '300000000000003', crNumber: null, postalCode: '23412' },
  ])
})

test('nothing leaves unpaid between two customers, two cashiers and a printer without paper', async () => {
  await using application = await startApplication({ folder: temporaryFolder(), track: 'retail' })
  const page = await stockedShop(application)
  // A printer that can't be reached, with printing after each sale turned on: every sale must
  // complete and its receipt be reported.
  await page.evaluate(
    `desktopApi.printing.updateSettings({ thermalPrinterName: 'Gone', autoPrintOnComplete: true })`,
  )
  await page.click('button', getShellRoute('register').label.ar)
  await page.see(register.waitingForInput.ar)
  await page.resize(1024, 700)
  const dialog = page.within('dialog', payment.completePayment.ar)
  // Found by the third invoice's number, so it can be used only after the third receipt has
  // failed.
  const notices = page.within('alert', 'INV-000003')

  // the missed goods stand above the receipts that didn't come out
  for (const number of [1, 2, 3]) {
    await page.press(...scan(HALLOUMI), 'F4')
    await dialog.see('18.75')
    await page.press('Enter')
    await page.within('alert', `INV-00000${number}`).see('Gone')
  }
  await notices.see('إيصالات لم تُطبع: 3')
  // The second plus follows a code that wasn't found and mustn't fall back on the milk: 2 × 6.50 +
  // 9.00 = 22.00, not 28.50.
  await page.press(...scan(MILK), '+', ...scan('404404404'), '+', ...scan(LABNEH))
  await seeTotal(page, '22.00')
  await notices.see('404404404')
  expect(await page.evaluate(`(${outOfSight})()`)).toEqual([])

  // two packs behind the payment, and one behind the question before signing out
  await page.press('F4')
  await dialog.see('22.00')
  await page.press(...scan(YOGHURT), ...scan(YOGHURT))
  await dialog.see(payment.scanDuringPayment.ar)
  await page.press('Escape')
  await page.gone(payment.completePayment.ar)
  await page.click('button', auth.logout.ar)
  await page.within('dialog', auth.logout.ar).see(auth.logout.ar)
  await page.press(...scan(YOGHURT))
  await page.press('Escape')
  await page.gone('هل تريد')
  await notices.see(`${YOGHURT} ×3`)
  // Scanning a missed code again settles one pack of it, so three become two while the cart grows
  // by 21.95.
  await page.press('F2', ...scan(YOGHURT))
  await notices.see(`${YOGHURT} ×2`)
  await seeTotal(page, '43.95')

  // a typed code is entered before its quantity, or else before the payment
  await page.typeByHand(...HALLOUMI, 'Tab')
  await expect.poll(() => page.evaluate('document.activeElement.ariaLabel')).toContain('جبن حلوم')
  // Two halloumi make 43.95 + 37.50 = 81.45. The milk's code is typed but not entered, so F4 must
  // stop instead of taking payment without it.
  await page.typeByHand('2', 'F2', ...MILK, 'F4')
  await page.see(register.codeNotEntered.ar)
  await page.press('Escape')
  await page.gone(register.codeNotEntered.ar)
  await notices.see('404404404')
  await seeTotal(page, '81.45')

  // what the cart can't take is refused, and changes nothing
  await page.type('textbox', `${common.qty.ar}: لبنة`, '1,5')
  await page.see(register.wholeQuantity.ar)
  // Read as fifteen hundred, which is more than the goods cost.
  await page.type('textbox', register.saleDiscount.ar, '1,500')
  await page.see(register.discountAbovePrice.ar)
  await seeTotal(page, '81.45')

  // a refused code no longer holds up the payment once it is set aside, or goods are found by name
  await page.typeByHand('F2', ...'milkk', 'Enter')
  await page.within('alert', 'INV-000003').see('milkk')
  await page.click('button', register.dealtWith.ar)
  await page.press('F4')
  await dialog.see('81.45')
  await page.press('Escape')
  await page.gone(payment.completePayment.ar)
  await page.typeByHand('m', 'Enter')
  await page.see(register.barcodeLengthInvalid.ar)
  // These letters occur in the names of both the milk and the halloumi, so the first Enter asks
  // for a choice and the second takes the milk: 81.45 + 6.50 = 87.95.
  await page.type('combobox', register.productSearch.ar, 'حل')
  await page.press('Enter')
  await page.see(register.chooseFromList.ar)
  await page.press('Enter')
  await page.gone(register.chooseFromList.ar)
  await page.press('F4')
  await dialog.see('87.95')
  await page.press('Escape')
  await page.gone(payment.completePayment.ar)
  await page.typeByHand('m') // anew, and not entered
  // A search that finds nothing doesn't settle the code left in the barcode field, so the payment
  // is still held up.
  await page.type('combobox', register.productSearch.ar, 'ززز')
  await page.press('Enter')
  await page.see(register.noMatchingProduct.ar)
  await page.press('F4')
  await page.see(register.codeNotEntered.ar)
  await page.press('Escape')
  await page.gone(register.codeNotEntered.ar)

  // the owner's discount isn't the next cashier's
  await page.type('textbox', register.saleDiscount.ar, '5')
  await seeTotal(page, '82.95')
  const changeTo = async (username: string) => {
    await page.click('button', auth.logout.ar)
    await page.within('dialog', auth.logout.ar).click('button', auth.logout.ar)
    await page.type('textbox', auth.username.ar, username)
    // Works for the cashier too, whose account has the same password.
    await page.type('textbox', auth.password.ar, OWNER.password)
    await page.press('Enter')
  }
  await changeTo(OWNER.username)
  // The same person gets their cart back after signing in again; another gets an empty one.
  await seeTotal(page, '82.95')
  await changeTo('huda')
  await page.see(register.waitingForInput.ar)
  await seeTotal(page, '0.00')
  await page.type('combobox', register.productSearch.ar, 'لبن')
  await page.press('F8')
  const searchText = () => page.evaluate('document.querySelector("#register-search").value')
  await expect.poll(searchText).toBe('')
  await page.click('button', common.credit.ar)
  await expect.poll(() => page.evaluate('document.activeElement.id')).toBe('register-customer')
})

/** A cashier lands on the register. */
async function startShiftAs(page: Page, username: string): Promise<void> {
  await signIn(page, username)
  // Started behind the screen's back, so the page is reloaded to learn of it. The session outlasts
  // the reload.
  await page.evaluate('desktopApi.shifts.start({ openingCash: 200 })')
  await page.reload()
  await page.see(register.waitingForInput.ar)
}

const seeTotal = (page: Page, total: string) => page.within('status', common.total.ar).see(total)

/** The newest first. */
const salesOf = async (page: Page) =>
  (await page.evaluate<SaleInvoiceListResult>('desktopApi.sales.listInvoices({})')).items

// these functions are serialized and run in the page, so they must not use outer variables

async function stockDates(barcode: string, expiresAt?: string): Promise<void> {
  // Throwing rejects the evaluate call in the test, so the cause is named there.
  if (!desktopApi) throw new Error('The page has no desktop API')
  const [unit] = await desktopApi.units.list({})
  const { id: productId } = await desktopApi.products.create({
    sku: 'D7',
    name: 'Dates',
    nameAr: 'تمر',
    unitId: unit?.id ?? '',
    purchasePrice: 10,
    sellingPrice: 30,
    trackExpiry: expiresAt !== undefined,
    barcodes: [{ barcode, isPrimary: true }],
  })
  // Without a date the product isn't tracked for expiry, and the goods come in with none.
  await desktopApi.inventory.receive({ productId, quantity: 5, expiresAt })
}

/** Of the newest line, the total and the pay button: those that are covered, cut off or scrolled away. */
function outOfSight(): string[] {
  const pay = [...document.querySelectorAll('button')].find(button => button.textContent.includes('F4'))
  const parts = {
    line: document.querySelector('tr[aria-current]'),
    total: document.querySelector('output'),
    pay,
  }
  // A part counts as visible when the topmost element at two opposite corners, 4 pixels inside,
  // belongs to it. Outside the window elementFromPoint gives null, which no element contains, so a
  // part cut off there fails as well.
  const shows = (part: Element) => {
    const { left, top, right, bottom } = part.getBoundingClientRect()
    const corners = [
      document.elementFromPoint(left + 4, top + 4),
      document.elementFromPoint(right - 4, bottom - 4),
    ]
    return corners.every(found => part.contains(found))
  }
  // Looks at the boxes in main that hold the total: scrolled, or taller inside by more than 4
  // pixels, means that the total can move out of view.
  const isPageScrolling = [...document.querySelectorAll('main *:has(output)')].some(
    box => box.scrollTop > 0 || box.scrollHeight > box.clientHeight + 4,
  )
  // A part that isn't there at all counts as hidden, so an empty result also proves that all three
  // exist.
  const hidden = Object.entries(parts).flatMap(([name, part]) => (part && shows(part) ? [] : name))
  return isPageScrolling ? ['page', ...hidden] : hidden
}

/** Serialized and run in the page, where no busy machine delays the second click, which falls on the dialog's veil. */
async function payByDoubleClick(name: string): Promise<void> {
  const buttons = [...document.querySelectorAll('button')]
  buttons.find(({ textContent }) => textContent === name)?.click()
  // Gives the page a turn between looks, without which the dialog could never be drawn.
  while (!document.querySelector('.dialog-veil')) await new Promise(resolve => setTimeout(resolve))
  await new Promise(resolve => setTimeout(resolve, 50))
  const veil = document.querySelector('.dialog-veil')
  // The events of a real press in their order, so it doesn't matter which of them the veil listens
  // to.
  for (const type of ['pointerdown', 'mousedown', 'pointerup', 'mouseup', 'click'])
    veil?.dispatchEvent(new PointerEvent(type, { bubbles: true, cancelable: true }))
  await new Promise(resolve => setTimeout(resolve, 50))
}
