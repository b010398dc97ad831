import { useCallback, useEffect, useState } from 'react'
import { registerStore } from '../cart/register-store.ts'
import { searchField } from './register-fields.ts'

/** Grows whenever the cart is emptied, for what the screen itself keeps of a ticket. */
export function useTicketCount() {
  const [ticket, setTicket] = useState(0)
  const nextTicket = useCallback(() => {
    // behind a slow scan, the next customer's search may be half typed by now
    if (document.activeElement !== searchField()) setTicket(count => count + 1)
  }, [])
  useEffect(
    () =>
      registerStore.subscribe(({ lines }, before) => {
        if (lines.length === 0 && before.lines.length > 0) nextTicket()
      }),
    [nextTicket],
  )
  return { ticket, nextTicket }
}
