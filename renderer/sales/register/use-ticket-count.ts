import { useEffect, useReducer } from 'react'
import { registerStore } from '../cart/register-store.ts'

/** Grows whenever the cart is emptied, for what the screen itself keeps of a ticket. */
export function useTicketCount() {
  const [ticket, nextTicket] = useReducer((count: number) => count + 1, 0)
  useEffect(
    () =>
      registerStore.subscribe(({ lines }, before) => {
        if (lines.length === 0 && before.lines.length > 0) nextTicket()
      }),
    [],
  )
  return { ticket, nextTicket }
}
