import { Alert } from '#renderer/ui/alert.tsx'
import { useT } from '#renderer/ui/language.ts'
import { useRegisterStore } from '../cart/use-register-store.ts'
import { payment } from './payment-labels.ts'

/** Stands at the register once the ticket in the cart can no longer be sold. */
export function TicketEnd() {
  const t = useT()
  const ticketEnd = useRegisterStore(cart => cart.ticketEnd)
  return (
    ticketEnd && (
      <Alert>
        {t(ticketEnd)} {t(payment.takeNoMoney)}
      </Alert>
    )
  )
}
