import type { CompleteSaleInput, PaymentInput } from '#contract/sales.ts'
import { registerStore } from '../cart/register-store.ts'
import { customerOfBuyer } from './business-buyer.ts'

/** The cart as a sale; for a business buyer, as a standard tax invoice. */
export async function saleRequest(
  payments: PaymentInput[],
  mayUpdateCustomer: boolean,
): Promise<CompleteSaleInput> {
  const { activeSaleId, saleType, customerId, saleDiscount, buyer, toCartInput } = registerStore.getState()
  return {
    saleId: activeSaleId,
    saleType,
    lines: toCartInput(),
    saleDiscount,
    payments,
    customerId: buyer ? await customerOfBuyer(buyer, customerId, mayUpdateCustomer) : customerId,
    ...(buyer && { kindOverride: 'standard' }),
  }
}
