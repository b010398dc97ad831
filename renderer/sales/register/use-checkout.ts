import { useEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import type { PaymentInput } from '#contract/sales.ts'
import { printAutomatically } from '#renderer/documents/print-receipt.ts'
import { type Label, useT } from '#renderer/ui/language.ts'
import { refusalText } from '#renderer/ui/refusal-text.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { stashPendingInvoice } from '../cart/pending-invoice.ts'
import { registerStore } from '../cart/register-store.ts'
import { useRegisterStore } from '../cart/use-register-store.ts'
import type { Buyer } from '../customers/buyer.ts'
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
  const [isPaying, setPaying] = useState(false)
  const [lastSale, setLastSale] = useState<SafeSaleSummary>()
  const saleType = useRegisterStore(cart => cart.saleType)
  const { value: shifts, error: shiftsError } = useRequest(() => ipcClient.shifts.current(), [saleType])
  // an unknown status blocks nothing: the service refuses a sale that needs a shift
  const lacksShift = !shiftsError && shifts?.settings.requireShiftForSales === true && !shifts.currentShift
  const isShiftBlocked = lacksShift && !may('sales.manage')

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

  async function complete(payments: PaymentInput[]) {
    showError(undefined)
    const sale = await completeSale(payments, buyer, may('customers.update')).catch((failure: unknown) => {
      showError(refusalText(failure))
      throw failure
    })
    stashPendingInvoice(sale.id)
    // in one render, so that the very next key finds the dialog closed and the cart empty
    flushSync(() => {
      const { setLastCompletedSaleId, clearCart } = registerStore.getState()
      setLastCompletedSaleId(sale.id)
      clearCart()
      onSold()
      setLastSale(sale)
      setPaying(false)
    })
    if (may('printing.print')) printAutomatically(sale.id, showError)
  }

  const forgetLastSale = () => setLastSale(undefined)
  return { isShiftBlocked, isPaying, setPaying, pay, complete, lastSale, forgetLastSale }
}
