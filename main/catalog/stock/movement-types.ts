/** The outbox operation of each movement type. */
export const STOCK_OPS = {
  receive: 'received',
  purchase_receive: 'received',
  sale_return: 'received',
  issue: 'issued',
  sale: 'issued',
  purchase_return: 'issued',
  adjustment: 'adjusted',
  stocktake: 'adjusted',
  damage: 'written_off',
  expiry: 'written_off',
} as const

/**
 * Derived from the keys, so a movement type can't be added without giving its outbox operation.
 */
export type MovementType = keyof typeof STOCK_OPS
