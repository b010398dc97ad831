import type { InboxState } from '#contract/online.ts'
import type { RestaurantOrderDetail, RestaurantOrderStatus, Unsettled } from '#contract/restaurant.ts'
import type { Label } from '#renderer/ui/language.ts'
import { orderLabels, STATUS_LABEL } from './order-labels.ts'

export type Variant = 'orders' | 'kitchen' | 'incoming'

const NEXT_STATUS: Partial<Record<RestaurantOrderStatus, RestaurantOrderStatus>> = {
  pending: 'preparing',
  preparing: 'ready',
  ready: 'completed',
}

export interface Advance {
  readonly label: Label
  /** The statuses to ask for, one after the other. */
  readonly steps: readonly RestaurantOrderStatus[]
}

/** What the advance button does. A store has no kitchen: one press takes the order through to the end. */
export function advanceOf(status: RestaurantOrderStatus, variant: Variant): Advance | undefined {
  const next = NEXT_STATUS[status]
  if (!next) return undefined
  if (variant !== 'incoming') return { label: STATUS_LABEL[next], steps: [next] }
  return { label: orderLabels.delivered, steps: [next, ...(advanceOf(next, variant)?.steps ?? [])] }
}

/** What online ordering says about an order; "LEGACY" while the orders are polled. */
export type OnlineState = InboxState | 'LEGACY'

export interface ResumeOffer {
  readonly label: Label
  /** The label says why. */
  readonly isRefused?: boolean
}

interface Collectable extends Pick<RestaurantOrderDetail, 'saleId' | 'payment' | 'paidBy'> {
  /** Absent for an order that was made here. */
  readonly online?: OnlineState | undefined
}

/** What the resume button says. An order that was made here can be resumed once it has a sale. */
export function resumeOffer({ saleId, payment, paidBy, online }: Collectable): ResumeOffer | undefined {
  if (paidBy !== undefined) return undefined
  if (online === 'REVIEW') return { label: orderLabels.reviewRequired, isRefused: true }
  if (payment !== 'due') return undefined
  if (online === 'OBSERVER') return { label: orderLabels.otherCashier, isRefused: true }
  if (online) return { label: orderLabels.openOnlineOrder }
  return saleId === null ? undefined : { label: orderLabels.openCheckout }
}

/** The money of an online order may have come in another way, as when staff have entered it at the register by hand. */
export const mayBePaidElsewhere = ({
  destination,
  payment,
  unsettled,
}: Pick<RestaurantOrderDetail, 'destination' | 'payment' | 'unsettled'>): boolean =>
  destination !== undefined &&
  (payment === 'due' || (payment === 'taken in cash' && !unsettled?.cashOfOtherDeviceCents))

/** Whether there is still something to be made or handed over. */
const isOpen = ({ status }: Pick<RestaurantOrderDetail, 'status'>): boolean => status in NEXT_STATUS

/** Orders that wait only for their money come below the others. */
export const openFirst = <Order extends Pick<RestaurantOrderDetail, 'status'>>(
  orders: readonly Order[],
): Order[] => [...orders.filter(isOpen), ...orders.filter(order => !isOpen(order))]

/** Nothing in a cancelled order is to be made, and nothing is new in one that was handed over. */
export const shownLines = ({
  status,
  lines,
}: Pick<RestaurantOrderDetail, 'status' | 'lines'>): RestaurantOrderDetail['lines'] =>
  lines.map(line => {
    if (line.mark === 'removed' || line.mark === 'cancelled') return line
    if (status === 'cancelled' && line.mark !== 'made') return { ...line, mark: 'cancelled' }
    return status === 'completed' ? { ...line, mark: undefined } : line
  })

/** Never negative: a browser's clock can be behind the service's. */
export const elapsedMinutes = (openedAt: string, nowMs: number): number =>
  Math.max(0, Math.floor((nowMs - Date.parse(openedAt)) / 60_000))

const KITCHEN_NOTES = ['customerNote'] as const
const ALL_NOTES = ['customerNote', 'internalNote', 'customerMessage'] as const

export const shownNotes = (notes: RestaurantOrderDetail['orderNotes'], variant: Variant) =>
  (variant === 'kitchen' ? KITCHEN_NOTES : ALL_NOTES).flatMap(kind => {
    const text = notes?.[kind]?.trim()
    return text ? { kind, text } : []
  })

/** Of a dish in an order that was changed. Zero: only its price is another. */
export const signedQuantity = (quantity: number): string => `${quantity > 0 ? '+' : ''}${quantity}`

interface ToSettle {
  readonly whatHappened: Label
  readonly whatToDo: Label
  /** Absent for changed items, which have amounts of their own. */
  readonly amountCents?: number
}

/** Each thing that somebody must settle, the gravest first. */
export function toSettle(change: Unsettled): readonly ToSettle[] {
  const { items, otherCents, cancelledCents, paidAgainCents, cashOfOtherDeviceCents } = change
  const isPaidOnline = change.overpaidOnlineCents !== undefined
  const { cancelledAfterInvoice, returnInvoice, paidTwice, giveBackPayment } = orderLabels
  const { changedAfterInvoice, settleChange, settleTotal, settleByCard } = orderLabels
  const found: ToSettle[] = []
  if (cashOfOtherDeviceCents)
    found.push({
      whatHappened: orderLabels.cashOfOtherDevice,
      whatToDo: orderLabels.handCashOver,
      amountCents: -cashOfOtherDeviceCents,
    })
  if (cancelledCents)
    found.push({
      whatHappened: cancelledAfterInvoice,
      whatToDo: returnInvoice,
      amountCents: -cancelledCents,
    })
  if (paidAgainCents)
    found.push({ whatHappened: paidTwice, whatToDo: giveBackPayment, amountCents: -paidAgainCents })
  if (isPaidOnline) found.push({ whatHappened: changedAfterInvoice, whatToDo: settleByCard })
  else if (items.length > 0) found.push({ whatHappened: changedAfterInvoice, whatToDo: settleChange })
  else if (otherCents) found.push({ whatHappened: changedAfterInvoice, whatToDo: settleTotal })
  return found
}
