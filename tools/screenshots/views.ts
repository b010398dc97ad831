/*
 * Puts together the ordered list of workspace views to photograph. Lists from the neighbouring
 * modules are spread in between views made here, which either open a route, open a dialog from it,
 * or go a step further from another view. Views that need several steps have their own open
 * function, which is handed the page and a function that picks a label's text in the current
 * language. The rows and buttons looked for belong to data that the shop must already hold, such
 * as the company's invoice and the first cash count.
 */
import { join } from 'node:path'
import { formatMoney } from '#common/format-money.ts'
import { cash, expenseVat } from '#renderer/cashdesk/cash-labels.ts'
import { shifts } from '#renderer/cashdesk/shift-labels.ts'
import { products } from '#renderer/catalog/product-labels.ts'
import { designLabels } from '#renderer/documents/design/design-labels.ts'
import { printing } from '#renderer/documents/printing-labels.ts'
import { customers } from '#renderer/sales/customers/customer-labels.ts'
import { invoices } from '#renderer/sales/invoices/invoice-labels.ts'
import type { RouteId } from '#renderer/shell/routes.ts'
import { statementLabels } from '#renderer/ui/account-statement-labels.ts'
import { common } from '#renderer/ui/common-labels.ts'
import type { Label } from '#renderer/ui/language.ts'
import { fill } from '#renderer/ui/language.ts'
import { FIRST_COUNT } from '../window/shop-desk.ts'
import { COMPANY, COMPANY_INVOICE } from '../window/shop-sales.ts'
import { ACCOUNTING_VIEWS } from './accounting-views.ts'
import { dialog, further, invoiceDesign, route } from './common-views.ts'
import { DASHBOARD_VIEWS } from './dashboard-views.ts'
import type { View } from './photographer.ts'
import { registerViews } from './register-views.ts'
import { REPORT_VIEWS } from './report-views.ts'
import { SETTINGS_VIEWS } from './settings-views.ts'

/**
 * Resolved from this folder, so the upload works from whatever directory the tool is started in.
 */
const IMPORT_FILE = join(import.meta.dirname, 'sample-import.csv')
const productImport = dialog('product-import', 'products', products.importCsv)
/**
 * Buttons in a customer's row carry the customer's name after the action, so the name is added in
 * both languages to tell this row's button from the others.
 */
const ofCompany = ({ en, ar }: Label): Label => ({ en: `${en} ${COMPANY}`, ar: `${ar} ${COMPANY}` })
const customerProfile = dialog('customer-profile', 'customers', ofCompany(customers.viewCustomer))
/**
 * Also the starting point of the debit note and of both receipt previews, which repeat these steps
 * before their own.
 */
const invoiceDetail: View = {
  name: 'invoice-detail',
  async open(page, text) {
    await route('invoices').open(page, text)
    await page.click('button', COMPANY_INVOICE)
  },
}

/** The workspace views to capture, signed in as the administrator of a small shop. */
export const VIEWS: readonly View[] = [
  ...DASHBOARD_VIEWS,
  ...registerViews(route('register')),
  dialog('printer-settings', 'register', printing.printing),
  route('incoming-orders'),
  route('products'),
  dialog('product-form', 'products', products.createProduct),
  dialog('catalog-references', 'products', products.catalogReferences),
  productImport,
  {
    name: 'product-import-preview',
    async open(page, text) {
      await productImport.open(page, text)
      // The file has to be chosen before the preview is asked for, and the options below are set
      // on that preview.
      await page.upload(text(products.selectImportFile), IMPORT_FILE)
      await page.click('button', text(products.previewImport))
      // The first click opens the list, and the second takes an option from inside the same
      // combobox.
      await page.click('combobox', text(products.duplicateSkuMode))
      await page
        .within('combobox', text(products.duplicateSkuMode))
        .click('option', text(products.modeUpdate))
      // The checkbox is named by its label and its hint together, joined by a space, so both texts
      // are needed to find it.
      await page.click('checkbox', `${text(products.replaceStock)} ${text(products.stockKept)}`)
      // Waits for the message to speak of one product, so that the picture isn't taken before the
      // preview has followed the checkbox.
      await page.see(fill(text(products.stockReplaced), { count: 1 }))
    },
  },
  route('customers'),
  dialog('customer-form', 'customers', customers.newCustomer),
  dialog('customer-payment', 'customers', ofCompany(customers.recordPayment)),
  customerProfile,
  further('customer-history', customerProfile, common.history),
  further('customer-statement', customerProfile, statementLabels.statement),
  route('invoices'),
  invoiceDetail,
  further('debit-note', invoiceDetail, invoices.debitNote),
  receiptPreview('receipt-preview', common.thermal),
  receiptPreview('invoice-preview', common.a4),
  invoiceDesign('invoice-design', designLabels.retailSheet),
  route('shifts'),
  dialog('shift-end', 'shifts', shifts.endShift),
  firstCount('shift-detail', 'shifts', shifts.shiftDetails),
  route('cash'),
  {
    name: 'cash-expense',
    async open(page, text) {
      await route('cash').open(page, text)
      await page.click('button', text(cash.recordTransaction))
      // Both choices are looked up inside the dialog, so controls of the same name on the cash
      // page behind it don't count.
      const form = page.within('dialog', text(cash.recordTransaction))
      await form.choose('combobox', text(common.kind), text(cash.expense))
      await form.choose('combobox', text(expenseVat.recovery), text(expenseVat.partial))
    },
  },
  dialog('cash-close', 'cash', cash.closeSession),
  firstCount('cash-detail', 'cash', cash.sessionDetails),
  ...ACCOUNTING_VIEWS,
  ...REPORT_VIEWS,
  route('users'),
  route('audit'),
  ...SETTINGS_VIEWS,
]

/**
 * Goes from the invoice to its template preview and then to the paper format. The inner view's
 * name goes unused, as the outer one is what gets photographed. Being a function declaration, it
 * can be called in the list above, while the constants used there must come before it.
 */
function receiptPreview(name: string, format: Label): View {
  return further(name, further(name, invoiceDetail, invoices.previewTemplate), format)
}

/** The details of the closed shift or cash session in a page's history. */
function firstCount(name: string, id: RouteId, button: Label): View {
  return {
    name,
    async open(page, text) {
      await route(id).open(page, text)
      // The row is recognised by its counted amount, written as the page formats money, so it must
      // be the same constant that the shop was set up with.
      await page.within('row', formatMoney(FIRST_COUNT)).click('button', text(button))
    },
  }
}
