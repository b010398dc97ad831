import { ipcClient } from '#bridge/ipc-client.ts'
import { registerStore } from './register-store.ts'

export const RENEW_MS = 3_000

/** Tells this page's hold from those of other registers. */
const register = crypto.randomUUID()

/**
 * Keeps the ticket in the cart from being collected elsewhere while somebody is signed in, and hears when it can no
 * longer be sold. Returns what to call when nobody is.
 */
export function holdTicket(): () => void {
  void renew()
  const timer = setInterval(renew, RENEW_MS)
  const stopListening = registerStore.subscribe((cart, before) => {
    if (cart.activeSaleId === before.activeSaleId) return
    void (cart.activeSaleId === null ? releaseTicket() : renew())
  })
  return () => {
    clearInterval(timer)
    stopListening()
  }
}

/** If this gets lost, the hold lapses by itself. */
export const releaseTicket = (): Promise<unknown> =>
  ipcClient.sales.holdTicket({ register, saleId: null }).catch(() => undefined)

async function renew(): Promise<void> {
  const { activeSaleId: saleId, ticketEnd } = registerStore.getState()
  if (saleId === null || ticketEnd) return
  // one that fails is followed by the next
  const held = await ipcClient.sales.holdTicket({ register, saleId }).catch(() => undefined)
  const { activeSaleId, isSending, unanswered } = registerStore.getState()
  // a sale on its way may be what has ended the ticket
  if (held?.end && activeSaleId === saleId && !isSending && !unanswered)
    registerStore.setState({ ticketEnd: held.end })
}
