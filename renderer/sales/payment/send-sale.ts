import { toAuthError } from '#bridge/boundary-errors.ts'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import type { CompleteSaleInput } from '#contract/sales.ts'
import { isUnanswered } from '#renderer/ui/is-unanswered.ts'
import { sendOnce, unansweredAbout } from '#renderer/ui/send-once.ts'
import { registerStore, SALE } from '../cart/register-store.ts'

interface SentSale {
  readonly sale: SafeSaleSummary
  /** The sale as it was sent before, without what was changed since. */
  readonly isEarlier: boolean
}

/** Sends the cart's sale, which is recorded once however often it is sent. The cart keeps what has no answer. */
export async function sendSale(request: CompleteSaleInput): Promise<SentSale> {
  const cart = { ...registerStore.getState(), unanswered: null }
  registerStore.setState({ isSending: true })
  try {
    const { answer, isEarlier } = await sendOnce(SALE, key => ipcClient.sales.complete(request, key))
    return { sale: answer.sale, isEarlier }
  } catch (failure) {
    const refusal = toAuthError(failure)
    if (isUnanswered(refusal)) registerStore.setState({ unanswered: { request, cart }, keepsLastLine: false })
    // by another user
    else if (refusal.isRecorded) registerStore.getState().clearCart()
    // any other refusal says that nothing was recorded
    else if (!unansweredAbout(SALE)) registerStore.setState({ unanswered: null })
    throw failure
  } finally {
    registerStore.setState({ isSending: false })
  }
}
