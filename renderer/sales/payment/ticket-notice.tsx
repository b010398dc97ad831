import { Alert } from '#renderer/ui/alert.tsx'
import { useT } from '#renderer/ui/language.ts'
import { useRegisterStore } from '../cart/use-register-store.ts'
import { payment } from './payment-labels.ts'

/** Stands at the register as long as the cart's sale has no answer, or can't be emptied line by line. */
export function TicketNotice() {
  const t = useT()
  const isUnanswered = useRegisterStore(cart => cart.unanswered !== null)
  const keepsLastLine = useRegisterStore(cart => cart.keepsLastLine)
  if (isUnanswered)
    return <Alert tone="warn">{t(keepsLastLine ? payment.clearInstead : payment.unanswered)}</Alert>
  return keepsLastLine && <Alert tone="warn">{t(payment.orderKeepsLastLine)}</Alert>
}
