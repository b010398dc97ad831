/*
 * Follows one customer's account through the shop: created with a credit limit, charged 50.00 by a
 * sale, reduced by a payment of 20.00 and raised by a debit note of 11.50. One test drives the
 * window through helpers that share a single page, so each step relies on what the step before it
 * has left on screen. Invoice numbers and balances build up on the way, and adding, dropping or
 * moving a sale changes the figures expected further down. The amounts are read back from the
 * lists, the statement and an exported workbook.
 */
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { read, utils } from '@e965/xlsx'
import { expect, test } from 'vitest'
import { receipts } from '#common/documents/labels.ts'
import type { SafeCustomerSummary } from '#contract/customers.ts'
import { formMessages } from '#contract/messages/form-messages.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { customers } from '#renderer/sales/customers/customer-labels.ts'
import { debitNote } from '#renderer/sales/invoices/debit-note-labels.ts'
import { documentKindLabel, invoices } from '#renderer/sales/invoices/invoice-labels.ts'
import { payment as paymentLabels } from '#renderer/sales/payment/payment-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { statementLabels } from '#renderer/ui/account-statement-labels.ts'
import { amountOutOfRange } from '#renderer/ui/amount-limit.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { fill } from '#renderer/ui/language.ts'
import { startApplication } from '../window/application.ts'
import type { Page } from '../window/page.ts'
import { sell } from '../window/shop-sales.ts'
import { employ, signIn, stockShelves } from '../window/small-shop.ts'

const NAME = 'مطعم الريف'

test('a customer buys on account and pays part; the invoice gets a debit note and is exported', async () => {
  const folder = temporaryFolder()
  await using application = await startApplication({ folder, track: 'retail', environment: { HOME: folder } })
  const { page } = application
  await employ(page)
  await signIn(page)
  await stockShelves(page)

  const customerId = await enrol(page)
  // 4 × 9.00 and 2 × 13.50 make 63.00, of which 50.00 stay on account
  await sell(page, {
    customerId,
    goods: { LABNEH: 4, 'BUTTER-2': 2 },
    payments: [
      { method: 'cash', amount: 13 },
      { method: 'credit', amount: 50 },
    ],
  })
  await payPart(page)

  let lastSaleId = ''
  // These 25 sales become INV-000002 to INV-000026 and push the customer's INV-000001 onto the
  // second page of the list, where findInvoice looks for it. The last id is kept so that its
  // invoice can be opened directly.
  for (let sold = 0; sold < 25; sold++)
    lastSaleId = await sell(page, { goods: { 'MILK-1L': 1 }, payments: [{ method: 'card', amount: 6.5 }] })
  await findInvoice(page, lastSaleId)
  await writeDebitNote(page)

  await page.click('button', invoices.exportExcel.ar)
  const dialog = await application.nextDialog()
  expect(dialog.proposed).toMatch(/invoices-[\d-]{10}\.xlsx$/)
  const workbook = join(folder, 'الفواتير.xlsx')
  dialog.accept(workbook)
  await expect.poll(() => existsSync(workbook)).toBe(true)
  const { Sheets } = read(readFileSync(workbook))
  // the search holds for the workbook too, and the second Enter issued no second note
  expect(utils.sheet_to_json(Sheets.الفواتير ?? {})).toMatchObject([
    { 'رقم الفاتورة': 'INV-DN-000027', الإجمالي: 11.5 },
    { 'رقم الفاتورة': 'INV-000001', الإجمالي: 63 },
  ])
  // The count goes from the 2 documents that match the search to all 27 saved ones: 26 invoices
  // and one debit note.
  await page.click('button', invoices.showSaved.ar)
  await page.see(fill(invoices.savedCount.ar, { count: 27 }))

  await page.click('button', getShellRoute('customers').label.ar)
  // The balance is 50.00 − 20.00 paid + 11.50 from the debit note.
  await page.within('row', NAME).see('41.50')
  await page.click('button', `${customers.viewCustomer.ar} ${NAME}`)
  await page.within('dialog', NAME).click('button', statementLabels.statement.ar)
  await page.within('row', 'إشعار مدين INV-DN-000027').see('11.50\n—\n41.50')
  await page.press('Escape')
  await page.click('button', `${customers.disableCustomer.ar} ${NAME}`)
  await page.within('dialog', customers.disableCustomer.ar).click('button', common.disable.ar)
  // A disabled customer leaves the list, so the status filter must be switched before the row can
  // be found again. Re-enabling then removes it from the filtered list, and lookAsCashier relies
  // on the customer being back.
  await page.gone(NAME)
  await page.choose('combobox', common.status.ar, common.disabled.ar)
  await page.click('button', `${customers.reEnableCustomer.ar} ${NAME}`)
  await page.within('dialog', customers.reEnableCustomer.ar).click('button', common.enable.ar)
  await page.gone(NAME)

  await lookAsCashier(page)
})

/** Creates the customer, with a credit limit of 500, and returns its id. */
async function enrol(page: Page): Promise<string | undefined> {
  await page.click('button', getShellRoute('customers').label.ar)
  await page.click('button', customers.newCustomer.ar)
  const form = page.within('dialog', customers.createCustomer.ar)
  await form.click('button', common.create.ar)
  await form.see(formMessages.customerName.ar)
  await form.type('textbox', common.name.ar, NAME)
  await form.type('textbox', customers.creditLimit.ar, '-5')
  await form.see(amountOutOfRange.ar)
  // Arabic-Indic digits have to be read as a number: ٣٠٠ comes back as 300.00 in the row.
  await form.type('textbox', customers.creditLimit.ar, '٣٠٠')
  // The second Enter must not create a second customer. The stored list read below has to hold
  // exactly one entry, so a duplicate would fail there.
  await page.press('Enter', 'Enter')
  await page.within('row', NAME).see('300.00')

  await page.click('button', `${customers.editCustomer.ar} ${NAME}`)
  await page.type('textbox', customers.creditLimit.ar, '500')
  await page.click('button', common.save.ar)
  await page.within('row', NAME).see('500.00')
  const stored = await page.evaluate<SafeCustomerSummary[]>('desktopApi.customers.list({})')
  expect(stored).toMatchObject([{ name: NAME, phone: null, creditLimit: 500 }])
  return stored[0]?.id
}

/** Pays 20.00 of the 50.00 that are owed. */
async function payPart(page: Page): Promise<void> {
  // The list was loaded before the sale, so it has to be fetched again to know of the 50.00 owed.
  await page.click('button', common.refresh.ar)
  await page.click('button', `${customers.recordPayment.ar} ${NAME}`)
  const payment = page.within('dialog', customers.recordCustomerPayment.ar)
  // This is 0.01 above the 50.00 owed and must be refused. The dialog stays open, and the valid
  // amount goes into the same field.
  await payment.type('textbox', common.amount.ar, '50.01')
  await page.press('Enter')
  await payment.see(saleMessages.paymentAboveBalance.ar)
  await payment.choose('combobox', customers.paymentMethod.ar, customers.transfer.ar)
  await payment.type('textbox', common.amount.ar, '20')
  await page.press('Enter', 'Enter')
  // 30.00 also shows that the double Enter paid only once: a second payment of 20 would leave
  // 10.00.
  await page.within('row', NAME).see('30.00')

  await page.click('button', `${customers.viewCustomer.ar} ${NAME}`)
  const account = page.within('dialog', NAME)
  await account.click('button', common.history.ar)
  // The history shows the whole invoice as total, paid and on account, whereas the statement below
  // counts only the 50.00 that became debt, as charge, payment and running balance.
  await account.within('row', 'INV-000001').see('63.00\n13.00\n50.00')
  await account.click('button', statementLabels.statement.ar)
  await account.within('row', 'INV-000001').see('50.00\n—\n50.00')
  await account.within('row', 'دفعة (تحويل)').see('—\n20.00\n30.00')
  await account.see(`${statementLabels.closingBalance.ar}\n30.00`)
  await page.press('Escape')
}

/** The customer's invoice is the oldest of 26. */
async function findInvoice(page: Page, lastSaleId: string): Promise<void> {
  await page.evaluate(`sessionStorage.setItem('orbipos-open-invoice', '${lastSaleId}')`) // as the register does
  await page.click('button', getShellRoute('invoices').label.ar)
  await page.within('dialog', 'INV-000026').see('شبكة: 6.50')
  await page.press('Enter') // on Close

  await page.click('button', common.next.ar)
  await page.see('صفحة 2 من 2 (26)')
  await page.within('row', 'INV-000001').see('آجل')
  // Choosing a filter on page 2 must lead back to page 1. The count stays 26 because no debit note
  // exists yet.
  await page.click('button', invoices.sales.ar)
  await page.see('صفحة 1 من 2 (26)')
  await page.within('row', 'INV-000026').see('شبكة')
  await page.click('button', common.all.ar)
  await page.type('textbox', invoices.dateTo.ar, '2020-01-01')
  await page.see(invoices.noMatches.ar)
  // The date is cleared because it would still exclude every invoice and leave the search by name
  // with no result.
  await page.type('textbox', invoices.dateTo.ar, '')
  // Part of the customer's name is enough to find the invoice. This search and the opened invoice
  // are both left in place, because writeDebitNote and the export depend on them.
  await page.type('searchbox', invoices.search.ar, 'الريف')
  await page.see(fill(invoices.savedCount.ar, { count: 1 }))
  await page.click('button', 'INV-000001')
  await page.see(`${receipts.paid.ar}\n13.00\n${paymentLabels.onAccount.ar}\n50.00`)
}

/** Adds 11.50 on account to the open invoice. */
async function writeDebitNote(page: Page): Promise<void> {
  await page.click('button', invoices.debitNote.ar)
  const form = page.within('dialog', debitNote.title.ar)
  await form.see('زبدة غير مملحة (27.00)\n0.00')
  await form.type('textbox', 'لبنة (36.00)', '1000000000')
  await form.see(amountOutOfRange.ar)
  await form.type('textbox', 'لبنة (36.00)', '11.5')
  await form.see(`${debitNote.total.ar}\n11.50`)
  await form.choose('combobox', debitNote.collect.ar, debitNote.credit.ar)
  await form.type('textbox', debitNote.reason.ar, 'فرق سعر')
  await page.press('Enter', 'Enter')
  const note = page.within('dialog', 'INV-DN-000027')
  await note.see(documentKindLabel.debit.ar)
  // The amount includes the tax: at 15%, 11.50 × 15 / 115 = 1.50.
  await note.see(`${invoices.vatIncluded.ar}\n1.50`)
  expect(await buttonsIn(page, '[role=dialog]')).not.toContain(invoices.debitNote.ar)
  await page.press('Escape')
  // The customer's search still holds and now matches the invoice and its note. A note issued
  // twice by the double Enter would make 3.
  await page.see(fill(invoices.savedCount.ar, { count: 2 }))
}

/** A cashier reads customers and invoices, and is offered no change. */
async function lookAsCashier(page: Page): Promise<void> {
  await signIn(page, 'huda')
  await page.click('button', getShellRoute('customers').label.ar)
  await page.see(NAME)
  // toEqual compares the complete list in order, so one extra button, such as one to edit the
  // customer or record a payment, fails here.
  expect(await buttonsIn(page, '.page')).toEqual([common.refresh.ar, `${customers.viewCustomer.ar} ${NAME}`])
  await page.click('button', getShellRoute('invoices').label.ar)
  await page.click('button', 'INV-000026')
  await page.see(documentKindLabel.sale.ar)
  const offered = [common.close, invoices.previewTemplate, invoices.pdf, invoices.print, common.close]
  expect(await buttonsIn(page, '[role=dialog]')).toEqual(offered.map(label => label.ar))
}

/**
 * The expression runs inside the page. ariaLabel is null on a button without that attribute, and
 * the button's text then serves as its name.
 */
const buttonsIn = (page: Page, selector: string) =>
  page.evaluate<string[]>(
    `[...document.querySelectorAll('${selector} button')].map(button => button.ariaLabel ?? button.textContent)`,
  )
