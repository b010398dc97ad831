import { useEffect, useRef, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { Label } from '#renderer/ui/language.ts'
import { DOUBLE_TAP_MS, type Order, type OrderBoard } from './order-board.ts'
import { type ResumeOffer, resumeOffer } from './order-view.ts'
import { resumeSale } from './resume-sale.ts'

/** The resume button of one order. */
export interface Resume extends ResumeOffer {
  readonly run: () => void
}

/** The resume buttons; `answerCartQuestion` is set while one of them asks whether to replace the cart. */
export function useResume(act: OrderBoard['act']) {
  const [answer, setAnswer] = useState<(mayReplace: boolean) => void>()
  const isPageOpen = useRef(true)
  useEffect(() => {
    isPageOpen.current = true
    return () => {
      isPageOpen.current = false
    }
  }, [])

  async function mayReplaceCart(): Promise<boolean> {
    const mayReplace = await new Promise<boolean>(resolve => setAnswer(() => resolve))
    await secondTap()
    setAnswer(undefined)
    return mayReplace
  }

  async function resume({ id, saleId }: Order): Promise<Label | undefined> {
    await secondTap()
    const readSale = async () =>
      ipcClient.sales.get(saleId ?? (await ipcClient.onlineOrders.checkout(id)).saleId)
    return await resumeSale({ mayReplaceCart, readSale, isPageOpen: () => isPageOpen.current })
  }

  function resumeOf(order: Order): Resume | undefined {
    const offer = resumeOffer(order.saleId, order.online)
    return offer && { ...offer, run: () => void act(order, () => resume(order)) }
  }
  return { resumeOf, answerCartQuestion: answer }
}

/** Lets a second tap pass, which would otherwise hit what comes next: a dialog's button, or a menu item. */
const secondTap = () => new Promise(resolve => setTimeout(resolve, DOUBLE_TAP_MS))
