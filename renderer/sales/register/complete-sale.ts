import { ipcClient } from '#bridge/ipc-client.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import type { PaymentInput } from '#contract/sales.ts'
import { registerStore } from '../cart/register-store.ts'
import type { Buyer } from '../customers/buyer.ts'
import { customerOfBuyer } from './business-buyer.ts'

/** Sends the cart as a sale; for a business buyer, as a standard tax invoice. Leaves the cart as it is. */
export async function completeSale(
  payments: PaymentInput[],
  buyer: Buyer | undefined,
  mayUpdateCustomer: boolean,
): Promise<SafeSaleSummary> {
  const { activeSaleId, saleType, customerId, saleDiscount, toCartInput } = registerStore.getState()
  const { sale } = await ipcClient.sales.complete({
    saleId: activeSaleId,
    saleType,
    lines: toCartInput(),
    saleDiscount,
    payments,
    customerId: buyer ? await customerOfBuyer(buyer, customerId, mayUpdateCustomer) : customerId,
    ...(buyer && { kindOverride: 'standard' }),
  })
  return sale
}
