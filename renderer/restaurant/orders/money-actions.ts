/*
 * Pairs each answer about an order's money with the question to confirm and the request to send.
 * The request is wrapped in a function, so nothing is sent until `runConfirmed` calls it.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import type { Order } from './order-board.ts'
import { orderQuestions, type Question } from './order-questions.ts'
import { type CountsAs, PAYMENT_ANSWERS } from './payment-answers.ts'

const { settle, noCashTaken, countPayment, paidElsewhere, acceptCancellation } = ipcClient.onlineOrders

/**
 * Derived from the function, so an added action is in the type at once.
 */
export type MoneyActions = ReturnType<typeof moneyActions>

/** What staff say about an order's money. Each is confirmed first. */
export const moneyActions = (
  order: Order,
  runConfirmed: (order: Order, question: Question, work: () => Promise<unknown>) => void,
) => ({
  settle: (changeId: string) => runConfirmed(order, orderQuestions.settle, () => settle(changeId)),
  noCashTaken: (changeId: string) =>
    runConfirmed(order, orderQuestions.noCashTaken, () => noCashTaken(changeId)),
  // The chosen answer also selects the question, so staff confirm the very answer that is sent.
  countPayment: (countsAs: CountsAs) =>
    runConfirmed(order, PAYMENT_ANSWERS[countsAs], () =>
      countPayment({ orderId: order.id, paidBy: order.paidBy ?? '', countsAs }),
    ),
  paidElsewhere: () => runConfirmed(order, orderQuestions.paidElsewhere, () => paidElsewhere(order.id)),
  noPayment: () => runConfirmed(order, orderQuestions.noPayment, () => acceptCancellation(order.id)),
})
