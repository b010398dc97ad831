/*
 * Shows a checkbox and, while it is ticked, the fields for a business buyer. The store's `buyer`
 * is both the tick and the content of the fields, so there is no local state to keep in step, and
 * both controls write it through `setBuyer`.
 */
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { useT } from '#renderer/ui/language.ts'
import { registerStore } from '../cart/register-store.ts'
import { useRegisterStore } from '../cart/use-register-store.ts'
import { type Buyer, EMPTY_BUYER } from '../customers/buyer.ts'
import { BuyerFields } from '../customers/buyer-fields.tsx'
import { register } from './register-labels.ts'

interface BusinessBuyerPanelProps {
  /**
   * Locks only the checkbox, not the fields of a buyer that is already there.
   */
  readonly disabled: boolean
}

/**
 * Undefined unticks the box and drops what was typed; ticking again starts from `EMPTY_BUYER`.
 */
const setBuyer = (buyer: Buyer | undefined) => registerStore.setState({ buyer })

/** Turns the sale into a standard tax invoice. */
export function BusinessBuyerPanel({ disabled }: BusinessBuyerPanelProps) {
  const t = useT()
  const buyer = useRegisterStore(cart => cart.buyer)
  const hasCustomer = useRegisterStore(cart => cart.customerId !== null)
  return (
    <>
      <Checkbox
        checked={buyer !== undefined}
        disabled={disabled}
        onCheckedChange={isTicked => setBuyer(isTicked ? EMPTY_BUYER : undefined)}
      >
        {t(register.businessBuyer)}
      </Checkbox>
      {buyer && <BuyerFields buyer={buyer} asksName={!hasCustomer} onChange={setBuyer} />}
    </>
  )
}
