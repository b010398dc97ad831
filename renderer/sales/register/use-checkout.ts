import { useEffect } from 'react'
import type { PermissionKey } from '#contract/permissions.ts'
import { type Label, useT } from '#renderer/ui/language.ts'
import { registerStore } from '../cart/register-store.ts'
import type { Buyer } from '../customers/buyer.ts'
import { useSaleCompletion } from '../payment/use-sale-completion.ts'
import { buyerProblem } from './business-buyer.ts'
import { completeSale } from './complete-sale.ts'
import { CUSTOMER_FIELD_ID, focusBarcode, focusField } from './register-fields.ts'
import { register } from './register-labels.ts'

interface CheckoutProps {
  readonly may: (permission: PermissionKey) => boolean
  /** Undefined unless the sale is to a business. */
  readonly buyer: Buyer | undefined
  readonly showError: (message: string | undefined) => void
  readonly onSold: () => void
}

/** From "Pay" to the completed sale: the checks before the payment dialog, and what follows it. */
export function useCheckout({ may, buyer, showError, onSold }: CheckoutProps) {
  const t = useT()
  const completion = useSaleCompletion({
    may,
    send: payments => completeSale(payments, buyer, may('customers.update')),
    showError,
    onSold,
  })
  const { isShiftBlocked, isPaying, setPaying } = completion

  useEffect(() => {
    if (!isPaying) focusBarcode()
  }, [isPaying])

  function obstacle(): Label | undefined {
    const { lines, saleType, customerId } = registerStore.getState()
    if (isShiftBlocked) return register.shiftRequired
    if (lines.length === 0) return register.addProductFirst
    if (saleType === 'credit' && !customerId) return register.creditCustomerRequired
    if (buyer && !customerId && !may('customers.create')) return register.newBuyerForbidden
    return buyer && buyerProblem(buyer, customerId !== null)
  }

  function pay() {
    if (!may('sales.complete')) return
    const problem = obstacle()
    if (problem === register.creditCustomerRequired) focusField(CUSTOMER_FIELD_ID)
    if (problem) return showError(t(problem))
    focusBarcode() // the dialog gives the focus back to where it was
    setPaying(true)
  }

  return { ...completion, pay }
}
