import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { useT } from '#renderer/ui/language.ts'
import { useRegisterStore } from '../cart/use-register-store.ts'
import { type Buyer, EMPTY_BUYER } from '../customers/buyer.ts'
import { BuyerFields } from '../customers/buyer-fields.tsx'
import { register } from './register-labels.ts'

interface BusinessBuyerPanelProps {
  /** Undefined while the box isn't ticked. */
  readonly buyer: Buyer | undefined
  readonly disabled: boolean
  readonly onChange: (buyer: Buyer | undefined) => void
}

/** Turns the sale into a standard tax invoice. */
export function BusinessBuyerPanel({ buyer, disabled, onChange }: BusinessBuyerPanelProps) {
  const t = useT()
  const hasCustomer = useRegisterStore(cart => cart.customerId !== null)
  return (
    <>
      <Checkbox
        checked={buyer !== undefined}
        disabled={disabled}
        onCheckedChange={isTicked => onChange(isTicked ? EMPTY_BUYER : undefined)}
      >
        {t(register.businessBuyer)}
      </Checkbox>
      {buyer && <BuyerFields buyer={buyer} asksName={!hasCustomer} onChange={onChange} />}
    </>
  )
}
