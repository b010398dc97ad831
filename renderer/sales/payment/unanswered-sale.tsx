import { Alert } from '#renderer/ui/alert.tsx'
import { useT } from '#renderer/ui/language.ts'
import { useRegisterStore } from '../cart/use-register-store.ts'
import { payment } from './payment-labels.ts'

/** Stands at the register as long as the cart's sale has no answer. */
export function UnansweredSale() {
  const t = useT()
  const unanswered = useRegisterStore(cart => cart.unanswered)
  if (!unanswered) return null
  return <Alert tone="warn">{t(unanswered.wasEmptied ? payment.clearInstead : payment.unanswered)}</Alert>
}
