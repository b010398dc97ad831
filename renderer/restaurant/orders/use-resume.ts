/*
 * Gives each order that can be resumed a button whose press runs through `act`, waits out a second
 * tap and hands over to `resumeSale`. This hook supplies what that function needs from the page:
 * the question, the sale and whether the page is still open.
 */
import { useEffect, useRef } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { registerStore } from '#renderer/sales/cart/register-store.ts'
import { payment } from '#renderer/sales/payment/payment-labels.ts'
import type { Label } from '#renderer/ui/language.ts'
import type { Order, OrderBoard } from './order-board.ts'
import { orderQuestions, type Question } from './order-questions.ts'
import { type ResumeOffer, resumeOffer } from './order-view.ts'
import { resumeSale } from './resume-sale.ts'
import { secondTap } from './use-question.ts'

/** The resume button of one order. */
export interface Resume extends ResumeOffer {
  readonly run: () => void
}

/** The resume buttons, by order. They ask before they replace a cart. */
export function useResume(act: OrderBoard['act'], ask: (question: Question) => Promise<boolean>) {
  const isPageOpen = useRef(true)
  useEffect(() => {
    // Set again here because React's Strict Mode runs the cleanup once after mounting, which would
    // leave it false.
    isPageOpen.current = true
    return () => {
      isPageOpen.current = false
    }
  }, [])

  async function resume(order: Order): Promise<Label | undefined> {
    const { id, saleId } = order
    await secondTap()
    // An order without a sale gets its id from `checkout`. `resumeSale` calls this after the cart
    // question, so a no leaves the checkout undone.
    const readSale = async () =>
      ipcClient.sales.get(saleId ?? (await ipcClient.onlineOrders.checkout(id)).saleId)
    return await resumeSale({
      order,
      mayReplaceCart: () => ask(replaceCartQuestion()),
      readSale,
      isPageOpen: () => isPageOpen.current,
    })
  }

  return (order: Order): Resume | undefined => {
    const offer = resumeOffer(order)
    return offer && { ...offer, run: () => void act(order, () => resume(order)) }
  }
}

/** A sale that was sent without an answer may have been recorded. */
function replaceCartQuestion(): Question {
  const { replaceCart } = orderQuestions
  // Read when the question is asked, not when the button is drawn.
  const isUnanswered = registerStore.getState().unanswered !== null
  return isUnanswered ? { ...replaceCart, description: payment.unanswered } : replaceCart
}
