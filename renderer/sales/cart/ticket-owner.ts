import { createStore } from 'zustand/vanilla'
import { registerStore } from './register-store.ts'

/** Who was the last to sign in at this register. */
const cashierStore = createStore<{ readonly userId?: string }>()(() => ({}))

/**
 * Call when a user signs in. Whoever comes back finds their cart; anybody else gets a new ticket, without the last
 * cashier's discounts. A sale that has no answer stays, because it may have been recorded.
 */
export function startTicketOf(userId: string): void {
  const { unanswered, isSending, clearCart } = registerStore.getState()
  if (cashierStore.getState().userId !== userId && !unanswered && !isSending) clearCart()
  cashierStore.setState({ userId })
}
