/*
 * Stands between the pay buttons and the payment dialog. `pay` asks `obstacle` for the first
 * reason against a payment: a reason is shown as an error, and without one the method is kept and
 * paying begins. The checks read the store at the press, not at the last render. `requestOf`
 * likewise builds the sale from the cart as it is when called.
 */
import { useEffect, useState } from 'react'
import type { PermissionKey } from '#contract/permissions.ts'
import { type Label, useT } from '#renderer/ui/language.ts'
import { noticeStore } from '../cart/notices.ts'
import { registerStore, sentSaleOf } from '../cart/register-store.ts'
import type { TenderMethod } from '../payment/entered-payment.ts'
import { useSaleCompletion } from '../payment/use-sale-completion.ts'
import { buyerProblem } from './business-buyer.ts'
import { barcodeField, CUSTOMER_FIELD_ID, focusBarcode, focusField } from './register-fields.ts'
import { register } from './register-labels.ts'
import { saleRequest } from './sale-request.ts'

interface CheckoutProps {
  readonly may: (permission: PermissionKey) => boolean
  readonly showError: (message: string | undefined) => void
}

/** A typed code that nobody has entered. One that was refused stands among the notices. */
function isCodeWaiting(): boolean {
  const code = barcodeField()?.value.trim()
  // `every` holds for an empty list, so without notices a typed code counts as waiting. An empty
  // or absent field doesn't.
  return Boolean(code) && noticeStore.getState().notices.every(({ about }) => about !== code)
}

/** From "Pay" to the completed sale: the checks before the payment dialog, and what follows it. */
export function useCheckout({ may, showError }: CheckoutProps) {
  const t = useT()
  const completion = useSaleCompletion({
    may,
    requestOf: payments => saleRequest(payments, may('customers.update')),
    showError,
  })
  const { isShiftBlocked, isTicketOver, isPaying, setPaying } = completion
  const [method, setMethod] = useState<TenderMethod>('cash')

  // Also runs on mount, so the barcode field is focused from the start, and again whenever paying
  // ends.
  useEffect(() => {
    if (!isPaying) focusBarcode()
  }, [isPaying])

  function obstacle(): Label | undefined {
    const cart = registerStore.getState()
    const { lines, saleType, customerId, buyer, saleDiscount, activeSaleId } = cart
    if (isShiftBlocked) return register.shiftRequired
    if (isCodeWaiting()) return register.codeNotEntered
    // For a sale that was already sent, none of the checks below apply, not even the one for an
    // empty cart. A blocked shift or a waiting code still stops it.
    if (sentSaleOf(cart)) return undefined
    if (lines.length === 0) return register.addProductFirst
    // a ticket comes with the discount of the ordering platform
    const isDiscounted = (saleDiscount > 0 && !activeSaleId) || lines.some(({ discount }) => discount > 0)
    if (isDiscounted && !may('sales.discount')) return register.discountForbidden
    if (saleType === 'credit' && !customerId) return register.creditCustomerRequired
    // With no customer chosen, the buyer would be a new one, which takes the right to create
    // customers.
    if (buyer && !customerId && !may('customers.create')) return register.newBuyerForbidden
    return buyer && buyerProblem(buyer, customerId !== null)
  }

  function pay(by: TenderMethod) {
    if (!may('sales.complete') || isTicketOver) return
    const problem = obstacle()
    // Labels are compared by identity, so `obstacle` has to return these very objects, not copies
    // with the same text.
    if (problem === register.creditCustomerRequired) focusField(CUSTOMER_FIELD_ID)
    if (problem === register.codeNotEntered) focusBarcode()
    if (problem) return showError(t(problem))
    focusBarcode() // the dialog gives the focus back to where it was
    setMethod(by)
    setPaying(true)
  }

  return { ...completion, pay, method }
}
