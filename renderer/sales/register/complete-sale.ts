import type { PaymentInput } from '#contract/sales.ts'
import { registerStore } from '../cart/register-store.ts'
import type { Buyer } from '../customers/buyer.ts'
import { type SentSale, sendSale } from '../payment/send-sale.ts'
import { customerOfBuyer } from './business-buyer.ts'

/** Sends the cart as a sale; for a business buyer, as a standard tax invoice. Leaves the cart as it is. */
export async function completeSale(
  payments: PaymentInput[],
  buyer: Buyer | undefined,
  mayUpdateCustomer: boolean,
): Promise<SentSale> {
  const { activeSaleId, saleType, customerId, saleDiscount, toCartInput } = registerStore.getState()
  return await sendSale({
    saleId: activeSaleId,
    saleType,
    lines: toCartInput(),
    saleDiscount,
    payments,
    customerId: buyer ? await customerOfBuyer(buyer, customerId, mayUpdateCustomer) : customerId,
    ...(buyer && { kindOverride: 'standard' }),
  })
}
