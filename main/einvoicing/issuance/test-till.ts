import { eq } from 'drizzle-orm'
import type { InvoiceKind } from '#contract/sales.ts'
import { users } from '#main/access/tables.ts'
import { type Db, insertRow, mustExist, newId, type Reader } from '#main/runtime/index.ts'
import { sales } from '#main/sales/tables.ts'
import type { TestGateway } from '#main/testing/gateway/test-gateway.ts'
import { openOnboardedShop } from '#main/testing/test-onboarded-shop.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell } from '#main/testing/test-sale.ts'
import { zatcaInvoices, zatcaSubmissions } from '../tables.ts'

type Options = NonNullable<Parameters<typeof openOnboardedShop>[1]>

/** Sales get no e-invoice until the test asks for one, as when the till is killed after each commit. */
export const NO_HAND_OFF = { processSaleForZatca: async () => {} }

/** An onboarded shop that sells tea to a customer with a VAT number. */
export async function openTill(gateway: TestGateway, options: Options = {}) {
  const shop = await openOnboardedShop(gateway, options)
  const tea = await createProduct(shop, { sellingPrice: 11.5, initialStock: 100_000 })
  const customer = await shop.request('customers:create', { name: 'Noor', vatNumber: '300000000000003' })
  const sellTea = (kindOverride: InvoiceKind = 'simplified', saleId?: string) =>
    sell(shop, [{ productId: tea, quantity: 2 }], { customerId: customer.id, kindOverride, saleId })
  return {
    ...shop,
    tea,
    customerId: customer.id,
    sellTea,
    process: (sale: { readonly id: string }) => shop.einvoicing.issuance.processSaleForZatca(sale.id),
  }
}

/** Suspends an empty sale, which a request can complete. Returns its id. */
export function insertTicket(db: Db): string {
  const id = newId()
  const cashierUserId = mustExist(db.select().from(users).get()).id
  const amounts = { subtotalCents: 0, discountCents: 0, taxCents: 0, totalCents: 0 }
  db.transaction(tx =>
    insertRow(tx, sales, { id, cashierUserId, status: 'suspended', saleType: 'cash', ...amounts }),
  )
  return id
}

/** In the order in which they were written. */
export const allRecords = (db: Reader) => db.select().from(zatcaInvoices).orderBy(zatcaInvoices.seq).all()

export const statuses = (db: Reader) =>
  db
    .select({ status: zatcaInvoices.status })
    .from(zatcaInvoices)
    .orderBy(zatcaInvoices.seq)
    .all()
    .map(({ status }) => status)

export const attemptsOf = (db: Reader, recordId = '') =>
  db
    .select()
    .from(zatcaSubmissions)
    .where(eq(zatcaSubmissions.zatcaInvoiceId, recordId))
    .orderBy(zatcaSubmissions.seq)
    .all()

/** 1, 2, 3 … */
export const countTo = (last: number): number[] => Array.from({ length: last }, (_, index) => index + 1)
