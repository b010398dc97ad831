import type { PaymentInput } from '#contract/sales.ts'
import type { Page } from './page.ts'

/** A sale of the small shop's goods: quantities by SKU, at their shelf prices. */
export interface Purchase {
  readonly goods: Readonly<Record<string, number>>
  readonly payments: readonly PaymentInput[]
  readonly customerId?: string
}

/** Completes a sale through the request channel, and returns its id. */
export const sell = (page: Page, purchase: Purchase): Promise<string> =>
  page.evaluate(`(${sellInPage})(${JSON.stringify(purchase)})`)

/** Of the newest invoices, the last one first. */
export const invoiceNumbers = (page: Page): Promise<string[]> =>
  page.evaluate(`desktopApi.sales.listInvoices({})
    .then(({ items }) => items.map(({ invoiceNumber }) => invoiceNumber))`)

/** The company among the customers of `tradeForADay`; it has documents of every kind. */
export const COMPANY = 'مؤسسة النخيل للتموين'
/** The number of its credit sale, in a shop that had sold nothing before. */
export const COMPANY_INVOICE = 'INV-000004'

/** Creates the company and three more customers, and returns the ids of the company and of Layla. */
export const enrolCustomers = (page: Page): Promise<string[]> =>
  page.evaluate(`(${enrolInPage})(${JSON.stringify(COMPANY)})`)

/** Customers, sales of every kind, a return, a debit note and a payment; the shelves must be stocked. */
export async function tradeForADay(page: Page): Promise<void> {
  const [company, person] = await enrolCustomers(page)
  await sell(page, { goods: { 'MILK-1L': 2 }, payments: [{ method: 'cash', amount: 20 }] })
  await sell(page, { goods: { LABNEH: 1, 'BUTTER-2': 1 }, payments: [{ method: 'card', amount: 22.5 }] })
  await sell(page, { goods: { LABNEH: 3 }, payments: [{ method: 'credit', amount: 27 }], customerId: person })
  const saleId = await sell(page, {
    goods: { 'MILK-1L': 12, 'YOG-170': 4, LABNEH: 6, 'BUTTER-2': 2 },
    payments: [
      { method: 'cash', amount: 100 },
      { method: 'credit', amount: 146.8 },
    ],
    customerId: company,
  })
  await page.evaluate(`(${settleInPage})(${JSON.stringify(saleId)})`)
}

// these functions are serialized and run in the page, so they must not use outer variables

async function sellInPage({ goods, payments, customerId }: Purchase): Promise<string> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { items } = await desktopApi.products.list({})
  const lines = Object.entries(goods).map(([sku, quantity]) => {
    const product = items.find(product => product.sku === sku)
    if (!product) throw new Error(`The shop has no product ${sku}`)
    return { productId: product.id, quantity, unitPrice: product.sellingPrice }
  })
  const saleType = payments.some(({ method }) => method === 'credit') ? 'credit' : 'cash'
  return (await desktopApi.sales.complete({ saleType, customerId, lines, payments: [...payments] })).sale.id
}

async function enrolInPage(companyName: string): Promise<string[]> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { customers } = desktopApi
  const company = await customers.create({
    name: companyName,
    phone: '011 465 2200',
    creditLimit: 25_000,
    vatNumber: '310122393500003',
    street: 'طريق الملك فهد',
    buildingNumber: '7421',
    district: 'العليا',
    city: 'الرياض',
    postalCode: '12214',
  })
  const person = await customers.create({ name: 'Layla Haddad', phone: '+966 55 123 4567', creditLimit: 500 })
  await customers.create({ name: 'Red Sea Catering and Event Services Company, Jeddah branch' })
  await customers.create({ name: 'أبو خالد', phone: '0501112233' })
  return [company.id, person.id]
}

async function settleInPage(originalSaleId: string): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { customers, sales } = desktopApi
  const { customer, lines } = await sales.get(originalSaleId)
  const productId = lines[0]?.productId
  if (!customer || !productId) throw new Error('The sale has no customer or no line')
  await customers.recordPayment({
    customerId: customer.id,
    method: 'transfer',
    amount: 60,
    reference: 'TR-8841',
  })
  await sales.createReturn({
    originalSaleId,
    lines: [{ productId, quantity: 1 }],
    reason: 'عبوة تالفة',
    refundMethod: 'cash',
  })
  await sales.createDebitNote({
    originalSaleId,
    lines: [{ productId, amount: 11.5 }],
    reason: 'رسوم توصيل',
    paymentMethod: 'card',
  })
}
