import { useEffect, useRef, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { RestaurantOrderDetail } from '#contract/restaurant.ts'
import type { Label } from '#renderer/ui/language.ts'
import { DOUBLE_TAP_MS, type OrderBoard } from './order-board.ts'
import { orderLabels } from './order-labels.ts'
import { resumeSale } from './resume-sale.ts'

/** The resume button of one order. */
export interface Resume {
  readonly label: Label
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

  async function resume(saleId: string): Promise<Label | undefined> {
    await secondTap()
    const readSale = () => ipcClient.sales.get(saleId)
    return await resumeSale({ mayReplaceCart, readSale, isPageOpen: () => isPageOpen.current })
  }

  function resumeOf(order: RestaurantOrderDetail): Resume | undefined {
    const { saleId } = order
    if (saleId === null) return undefined
    return { label: orderLabels.openCheckout, run: () => void act(order, () => resume(saleId)) }
  }
  return { resumeOf, answerCartQuestion: answer }
}

/** Lets a second tap pass, which would otherwise hit what comes next: a dialog's button, or a menu item. */
const secondTap = () => new Promise(resolve => setTimeout(resolve, DOUBLE_TAP_MS))
