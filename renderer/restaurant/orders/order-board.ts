import { createStore } from 'zustand/vanilla'
import type { OnlineOrderMapping } from '#contract/online.ts'
import type { RestaurantOrderDetail, RestaurantOrderStatus } from '#contract/restaurant.ts'
import type { Label } from '#renderer/ui/language.ts'
import { refusalLabel } from '#renderer/ui/refusal-text.ts'
import { headingOf } from './order-place.ts'
import { type OnlineState, resumeOffer } from './order-view.ts'

export const POLL_MS = 10_000
/** The second tap of a double tap comes within this time. */
export const DOUBLE_TAP_MS = 400

export interface Order extends RestaurantOrderDetail {
  /** Absent for an order that was made here. */
  readonly online?: OnlineState
}

export interface OrderRequests {
  listOpen(): Promise<RestaurantOrderDetail[]>
  setStatus(orderId: string, status: RestaurantOrderStatus): Promise<unknown>
}

interface Refusal {
  readonly orderId: string
  /** Kept here, because the order may have left the list. */
  readonly heading: Label
  readonly message: Label
}

export interface OrderBoard {
  /** Of the last successful load. */
  readonly orders?: readonly Order[]
  /** When the last load ended, well or not; ages are counted up to it. */
  readonly checkedAtMs: number
  /** Not set by polls. */
  readonly isLoading: boolean
  readonly hasLoadFailed: boolean
  /** Stays through loads, until it is dismissed or the next action begins. */
  readonly refusal?: Refusal
  /** The ids of the orders whose buttons are off, in one list for each reason. */
  readonly locks: readonly (readonly string[])[]
  /** Loads now and then polls, until the returned function is called. */
  watch(): () => void
  refresh(): Promise<void>
  /** Runs an action with the order locked. The work refuses by throwing, or by returning its message. */
  act(order: Order, work: () => Promise<Label | undefined>): Promise<void>
  advance(order: Order, steps: readonly RestaurantOrderStatus[]): Promise<void>
  dismissRefusal(): void
}

export const isLocked = ({ locks }: OrderBoard, orderId: string): boolean =>
  locks.some(ids => ids.includes(orderId))

type OnlineOrders = readonly Pick<OnlineOrderMapping, 'kitchenOrderId' | 'syncState'>[]

const statesOf = (orders: OnlineOrders): ReadonlyMap<string, OnlineState> =>
  new Map(orders.map(({ kitchenOrderId, syncState }) => [kitchenOrderId, syncState ?? 'LEGACY']))

/** The open orders of one page, and what is being done to them. */
export const createOrderBoard = (
  requests: OrderRequests,
  listOnline: () => Promise<OnlineOrders> = async () => [],
) =>
  createStore<OrderBoard>()((set, get) => {
    let onlineStates = statesOf([])
    let lastAsked = 0
    /** Loads up to this one are out of date when they answer. */
    let outdated = 0

    /** Locks the orders until a moment after the returned function is called. */
    function lock(ids: readonly string[]): () => void {
      set(({ locks }) => ({ locks: [...locks, ids] }))
      const unlock = () => set(({ locks }) => ({ locks: locks.filter(other => other !== ids) }))
      return () => void setTimeout(unlock, DOUBLE_TAP_MS)
    }

    function show(orders: readonly Order[]): void {
      const changed = changedUnderThumb(get().orders ?? [], orders)
      if (changed.length > 0) lock(changed.map(({ id }) => id))()
      set({ orders })
    }

    async function load(): Promise<void> {
      const turn = ++lastAsked
      const [orders, onlineOrders] = await Promise.all([
        requests.listOpen().catch(() => undefined), // shown by `hasLoadFailed`
        listOnline().catch(() => undefined),
      ])
      if (turn <= outdated) return
      outdated = turn
      // the marks of a list that fails stay: without them the buttons would come and go
      if (onlineOrders) onlineStates = statesOf(onlineOrders)
      if (orders) show(orders.map(order => ({ ...order, online: onlineStates.get(order.id) })))
      set({ hasLoadFailed: !orders, checkedAtMs: Date.now() })
    }

    /** Shows an accepted move at once, in case the next load is slow or fails. */
    function showMove(id: string, from: RestaurantOrderStatus, status: RestaurantOrderStatus): void {
      outdated = lastAsked
      const { orders = [] } = get()
      // a poll may have shown a later status already
      show(orders.map(order => (order.id === id && order.status === from ? { ...order, status } : order)))
    }

    return {
      checkedAtMs: Date.now(),
      isLoading: true,
      hasLoadFailed: false,
      locks: [],

      watch() {
        void get().refresh()
        const timer = setInterval(load, POLL_MS)
        return () => clearInterval(timer)
      },
      async refresh() {
        set({ isLoading: true })
        await load()
        set({ isLoading: false })
      },
      async act(order, work) {
        if (isLocked(get(), order.id)) return
        const release = lock([order.id])
        get().dismissRefusal()
        const message = await work().catch(refusalLabel)
        if (message) set({ refusal: { orderId: order.id, heading: headingOf(order), message } })
        release()
        // after a refusal too: most often another screen has moved the order
        await load()
      },
      advance: (order, steps) =>
        get().act(order, async () => {
          let from = order.status
          for (const status of steps) {
            await requests.setStatus(order.id, status)
            showMove(order.id, from, status)
            from = status
          }
        }),
      dismissRefusal() {
        const { refusal, orders = [] } = get()
        if (!refusal) return
        lock(orders.map(({ id }) => id))() // the notice may have covered a button
        set({ refusal: undefined })
      },
    }
  })

/** The cards that a tap already on its way would hit by mistake: they have moved, or have other buttons. */
function changedUnderThumb(before: readonly Order[], after: readonly Order[]): readonly Order[] {
  // all of them: when a scrolled list gets shorter, the cards above move too
  if (before.some(({ id }, place) => after[place]?.id !== id)) return after
  return before.filter((order, place) => buttonsOf(order) !== buttonsOf(after[place]))
}

const buttonsOf = (order: Order | undefined): string =>
  `${order?.status} ${order && resumeOffer(order)?.label.ar} ${order?.unsettled?.id} ${order?.isCancelledByCustomer} ${order?.paidBy}`
