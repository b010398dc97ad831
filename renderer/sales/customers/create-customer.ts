import { ipcClient } from '#bridge/ipc-client.ts'
import type { CreateCustomerInput, SafeCustomerSummary } from '#contract/customers.ts'
import { sendOnce } from '#renderer/ui/send-once.ts'

/** The same entries, sent again after a lost answer, make no second customer. */
export async function createCustomer(entries: CreateCustomerInput): Promise<SafeCustomerSummary> {
  const about = `customer ${JSON.stringify(entries)}`
  return (await sendOnce(about, key => ipcClient.customers.create(entries, key))).answer
}
