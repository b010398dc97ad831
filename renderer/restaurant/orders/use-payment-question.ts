/*
 * Puts an order through `useConfirmed` and then sends how its payment counts, keeping the choice
 * in state for whoever shows the question.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { Order, OrderBoard } from './order-board.ts'
import type { CountsAs } from './payment-answers.ts'
import { useConfirmed } from './use-confirmed.ts'

/** Says how an online payment counts, once the user has confirmed it. */
export function usePaymentQuestion(act: OrderBoard['act']) {
  // 'card' only fills the state until the first `run`.
  const [countsAs, setCountsAs] = useState<CountsAs>('card')
  const { run: runConfirmed, answer } = useConfirmed(act)
  const run = (order: Order, countsAs: CountsAs): void => {
    const { id: orderId, paidBy = '' } = order
    // Set before the question opens, so that it can name this choice.
    setCountsAs(countsAs)
    runConfirmed(order, () => ipcClient.onlineOrders.countPayment({ orderId, paidBy, countsAs }))
  }
  return { run, answer, countsAs }
}
