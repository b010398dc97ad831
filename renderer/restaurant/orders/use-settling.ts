import { ipcClient } from '#bridge/ipc-client.ts'
import type { Order, OrderBoard } from './order-board.ts'
import { secondTap, useQuestion } from './use-question.ts'

/** Ends the mark of orders that were changed after their invoice, once the user has said that the money is right. */
export function useSettling(act: OrderBoard['act']) {
  const { ask, answer } = useQuestion()
  const settle = (order: Order, changeId: string): void =>
    void act(order, async () => {
      await secondTap()
      if (await ask()) await ipcClient.onlineOrders.settle(changeId)
      return undefined
    })
  return { settle, answer }
}
