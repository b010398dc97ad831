import { ipcClient } from '#bridge/ipc-client.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import type { CompleteSaleInput } from '#contract/sales.ts'
import { sendOnce, unansweredAbout } from '#renderer/ui/send-once.ts'
import { registerStore, SALE } from '../cart/register-store.ts'

export interface SentSale {
  readonly sale: SafeSaleSummary
  /** The sale as it was first sent, without what was changed since. */
  readonly isEarlier: boolean
}

/** Sends the cart's sale, which is recorded once however often it is sent. Leaves the cart as it is. */
export async function sendSale(input: CompleteSaleInput): Promise<SentSale> {
  try {
    const { answer, isEarlier } = await sendOnce(SALE, key => ipcClient.sales.complete(input, key))
    return { sale: answer.sale, isEarlier }
  } finally {
    registerStore.setState({ isUnanswered: unansweredAbout(SALE) !== undefined })
  }
}
