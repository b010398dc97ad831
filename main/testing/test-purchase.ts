import type { z } from 'zod'
import type { completePurchaseInputSchema, SafePurchaseSummary } from '#contract/purchases.ts'
import type { createSupplierInputSchema } from '#contract/suppliers.ts'
import type { testClient } from './test-client.ts'

type Client = Pick<ReturnType<typeof testClient>, 'request'>
type PurchaseInput = z.input<typeof completePurchaseInputSchema>

/** One unit at 10 riyals before VAT, none of it recoverable, unless it says otherwise. */
export type TestPurchaseLine = Partial<PurchaseInput['lines'][number]> & { readonly productId: string }
export type TestPurchase = Partial<Omit<PurchaseInput, 'lines'>>

/** The profile of a registered Saudi supplier, whose VAT may be recovered. */
export const REGISTERED_PROFILE = {
  legalName: 'Green Valley Ltd',
  vatStatus: 'registered',
  vatNumber: '300456789100003',
  city: 'Riyadh',
  district: 'Al Sulay',
  street: 'Al Kharj Road',
  buildingNumber: '3120',
  postalCode: '14322',
  additionalNumber: '6654',
} as const

/** Creates a supplier and returns its id. */
export async function createSupplier(
  { request }: Client,
  fields: Partial<z.input<typeof createSupplierInputSchema>> = {},
): Promise<string> {
  return (await request('suppliers:create', { name: 'Green Valley', ...fields })).id
}

/** The payload of "purchases:complete". */
export const purchaseInput = (
  supplierId: string,
  lines: readonly TestPurchaseLine[],
  fields: TestPurchase = {},
): PurchaseInput => ({
  supplierId,
  lines: lines.map(line => ({ quantity: 1, unitPrice: 10, vatRecoveryBps: 0, ...line })),
  ...fields,
})

/** Completes a purchase, unpaid unless the fields say otherwise: `await buy(shop, dairy, [{ productId: tea }])`. */
export async function buy(
  { request }: Client,
  supplierId: string,
  lines: readonly TestPurchaseLine[],
  fields: TestPurchase = {},
): Promise<SafePurchaseSummary> {
  return (await request('purchases:complete', purchaseInput(supplierId, lines, fields))).purchase
}

/** Sends goods of a purchase back: `await returnToSupplier(shop, purchase, { [tea]: 1 })`. */
export const returnToSupplier = (
  { request }: Client,
  purchase: { readonly id: string },
  quantities: Readonly<Record<string, number>>,
  fields: object = {},
): Promise<SafePurchaseSummary> =>
  request('purchases:return', {
    originalPurchaseId: purchase.id,
    lines: Object.entries(quantities).map(([productId, quantity]) => ({ productId, quantity })),
    ...fields,
  })
