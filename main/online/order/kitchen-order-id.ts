import { createHash } from 'node:crypto'

/**
 * The id of an online order's kitchen order. It follows from the order's own, so that the kitchen gets an order once:
 * also when it arrives again after a crash, over another connection or after the device was registered anew.
 */
export const kitchenOrderIdOf = (onlineOrderId: string): string =>
  `online-${createHash('sha256').update(onlineOrderId).digest('hex').slice(0, 32)}`
