import type { Order, OrderBoard } from './order-board.ts'
import { secondTap, useQuestion } from './use-question.ts'

/** Does something about an order once the user has confirmed it; `answer` is set while the question is open. */
export function useConfirmed(act: OrderBoard['act']) {
  const { ask, answer } = useQuestion()
  const run = (order: Order, work: () => Promise<unknown>): void =>
    void act(order, async () => {
      await secondTap()
      if (await ask()) await work()
      return undefined
    })
  return { run, answer }
}
