import { useEffect, useRef } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { Label } from '#renderer/ui/language.ts'
import type { Order, OrderBoard } from './order-board.ts'
import { type ResumeOffer, resumeOffer } from './order-view.ts'
import { resumeSale } from './resume-sale.ts'
import { secondTap, useQuestion } from './use-question.ts'

/** The resume button of one order. */
export interface Resume extends ResumeOffer {
  readonly run: () => void
}

/** The resume buttons; `answerCartQuestion` is set while one of them asks whether to replace the cart. */
export function useResume(act: OrderBoard['act']) {
  const { ask: mayReplaceCart, answer: answerCartQuestion } = useQuestion()
  const isPageOpen = useRef(true)
  useEffect(() => {
    isPageOpen.current = true
    return () => {
      isPageOpen.current = false
    }
  }, [])

  async function resume(order: Order): Promise<Label | undefined> {
    const { id, saleId } = order
    await secondTap()
    const readSale = async () =>
      ipcClient.sales.get(saleId ?? (await ipcClient.onlineOrders.checkout(id)).saleId)
    return await resumeSale({ order, mayReplaceCart, readSale, isPageOpen: () => isPageOpen.current })
  }

  function resumeOf(order: Order): Resume | undefined {
    const offer = resumeOffer(order)
    return offer && { ...offer, run: () => void act(order, () => resume(order)) }
  }
  return { resumeOf, answerCartQuestion }
}
