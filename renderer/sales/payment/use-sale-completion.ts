import { useEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import type { CompleteSaleInput, PaymentInput } from '#contract/sales.ts'
import { printAutomatically } from '#renderer/documents/print-receipt.ts'
import { refusalLabel, refusalText } from '#renderer/ui/refusal-text.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { keepNotice, keepPrintFailure } from '../cart/notices.ts'
import { stashPendingInvoice } from '../cart/pending-invoice.ts'
import { registerStore, sentSaleOf } from '../cart/register-store.ts'
import { useRegisterStore } from '../cart/use-register-store.ts'
import { payment } from './payment-labels.ts'
import { sendSale } from './send-sale.ts'

interface SaleCompletionProps {
  readonly may: (permission: PermissionKey) => boolean
  /** The cart as a sale. */
  readonly requestOf: (payments: PaymentInput[]) => CompleteSaleInput | Promise<CompleteSaleInput>
  readonly showError: (message: string | undefined) => void
}

/** What both registers do around the payment dialog: the shift check before it, cart and receipt after it. */
export function useSaleCompletion({ may, requestOf, showError }: SaleCompletionProps) {
  const [isPaying, setPaying] = useState(false)
  const [lastSale, setLastSale] = useState<SafeSaleSummary>()
  const saleType = useRegisterStore(cart => cart.saleType)
  const { value: shifts, error: shiftsError } = useRequest(() => ipcClient.shifts.current(), [saleType])
  // an unknown status blocks nothing: the service refuses a sale that needs a shift
  const lacksShift = !shiftsError && shifts?.settings.requireShiftForSales === true && !shifts.currentShift
  const isShiftBlocked = lacksShift && !may('sales.manage')
  const isTicketOver = useRegisterStore(cart => cart.ticketEnd !== null)
  // before the card is charged
  useEffect(() => {
    if (isTicketOver) setPaying(false)
  }, [isTicketOver])

  /** What has no answer goes out again as it was, however the dialog was reached. */
  const send = async (payments: PaymentInput[]) =>
    await sendSale(sentSaleOf(registerStore.getState()) ?? (await requestOf(payments)))

  function giveUp(failure: unknown): never {
    const { lines, unanswered } = registerStore.getState()
    if (lines.length === 0) {
      setPaying(false)
      keepNotice(refusalLabel(failure))
    } else if (unanswered)
      setLastSale(undefined) // it has its own notice
    else showError(refusalText(failure))
    throw failure
  }

  async function complete(payments: PaymentInput[]) {
    showError(undefined)
    const { sale, isEarlier } = await send(payments).catch(giveUp)
    const invoiceNumber = sale.invoiceNumber ?? ''
    stashPendingInvoice(sale.id)
    // in one render, so that the very next key finds the dialog closed and the cart empty
    flushSync(() => {
      const { setLastCompletedSaleId, clearCart } = registerStore.getState()
      setLastCompletedSaleId(sale.id)
      clearCart()
      setLastSale(sale)
      setPaying(false)
      if (isEarlier) keepNotice(payment.soldEarlier, invoiceNumber)
    })
    if (may('printing.print')) printAutomatically(sale.id, reason => keepPrintFailure(reason, sale))
  }

  const forgetLastSale = () => setLastSale(undefined)
  return { isShiftBlocked, isTicketOver, isPaying, setPaying, complete, lastSale, forgetLastSale }
}
