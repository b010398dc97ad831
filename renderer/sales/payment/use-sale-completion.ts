import { useState } from 'react'
import { flushSync } from 'react-dom'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import type { PaymentInput } from '#contract/sales.ts'
import { printAutomatically } from '#renderer/documents/print-receipt.ts'
import { useT } from '#renderer/ui/language.ts'
import { refusalText } from '#renderer/ui/refusal-text.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { stashPendingInvoice } from '../cart/pending-invoice.ts'
import { registerStore } from '../cart/register-store.ts'
import { useRegisterStore } from '../cart/use-register-store.ts'
import { payment } from './payment-labels.ts'
import type { SentSale } from './send-sale.ts'

interface SaleCompletionProps {
  readonly may: (permission: PermissionKey) => boolean
  /** Sends the cart as a sale, and leaves it as it is. */
  readonly send: (payments: PaymentInput[]) => Promise<SentSale>
  readonly showError: (message: string | undefined) => void
  readonly onSold?: () => void
}

/** What both registers do around the payment dialog: the shift check before it, cart and receipt after it. */
export function useSaleCompletion({ may, send, showError, onSold }: SaleCompletionProps) {
  const t = useT()
  const [isPaying, setPaying] = useState(false)
  const [lastSale, setLastSale] = useState<SafeSaleSummary>()
  const saleType = useRegisterStore(cart => cart.saleType)
  const { value: shifts, error: shiftsError } = useRequest(() => ipcClient.shifts.current(), [saleType])
  // an unknown status blocks nothing: the service refuses a sale that needs a shift
  const lacksShift = !shiftsError && shifts?.settings.requireShiftForSales === true && !shifts.currentShift
  const isShiftBlocked = lacksShift && !may('sales.manage')

  async function complete(payments: PaymentInput[]) {
    showError(undefined)
    const { sale, isEarlier } = await send(payments).catch((failure: unknown) => {
      showError(refusalText(failure))
      throw failure
    })
    stashPendingInvoice(sale.id)
    // in one render, so that the very next key finds the dialog closed and the cart empty
    flushSync(() => {
      const { setLastCompletedSaleId, clearCart } = registerStore.getState()
      setLastCompletedSaleId(sale.id)
      clearCart()
      onSold?.()
      setLastSale(sale)
      setPaying(false)
      if (isEarlier) showError(t(payment.soldEarlier))
    })
    if (may('printing.print')) printAutomatically(sale.id, showError)
  }

  const forgetLastSale = () => setLastSale(undefined)
  return { isShiftBlocked, isPaying, setPaying, complete, lastSale, forgetLastSale }
}
