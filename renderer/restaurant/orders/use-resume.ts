import { useEffect, useRef, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { RestaurantOrderDetail } from '#contract/restaurant.ts'
import { registerStore } from '#renderer/sales/cart/register-store.ts'
import { useShellStore } from '#renderer/shell/shell-store.ts'
import type { Label } from '#renderer/ui/language.ts'
import { DOUBLE_TAP_MS, type OrderBoard } from './order-board.ts'
import { orderLabels } from './order-labels.ts'

/** The resume button of one order. */
export interface Resume {
  readonly label: Label
  readonly run: () => void
}

/** Opens an order's suspended sale at the register, and asks first when that would replace a cart. */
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
    if (registerStore.getState().lines.length === 0) return true
    const mayReplace = await new Promise<boolean>(resolve => setAnswer(() => resolve))
    await secondTap()
    setAnswer(undefined)
    return mayReplace
  }

  async function resume(saleId: string): Promise<Label | undefined> {
    await secondTap()
    if (!(await mayReplaceCart())) return
    const sale = await ipcClient.sales.get(saleId)
    if (sale.status === 'cancelled') return orderLabels.saleCancelled
    if (sale.status !== 'suspended') return orderLabels.alreadyInvoiced
    if (!isPageOpen.current) return
    registerStore.getState().loadSuspendedSale(sale)
    useShellStore.getState().setCurrentRouteId('register')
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
