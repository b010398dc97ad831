/*
 * Serves the orders of the shared book in pages and lets the shop move them from status to status.
 * A walk through the pages is ordered by time and change number, and its cursor carries that
 * position, so nothing is stored between calls. A status change goes through the book, which
 * renumbers the order and moves it later in the walk.
 */
import { ONLINE_STATUSES, type OnlineStatus } from '#contract/online.ts'
import type { Answer } from '../loopback/answer.ts'
import type { HeldOrder, OrderBook } from './order-book.ts'
import { answered, check, limitIn, type PlatformCall, pageOf } from './platform-call.ts'

/**
 * The steps allowed from each status; the last two are final.
 */
const NEXT: Readonly<Record<OnlineStatus, readonly OnlineStatus[]>> = {
  received: ['preparing', 'cancelled'],
  preparing: ['ready', 'cancelled'],
  ready: ['completed', 'cancelled'],
  completed: [],
  cancelled: [],
}

/** Hands out the orders page by page, and takes their statuses. */
export class PollingDesk {
  readonly #book: OrderBook

  constructor(book: OrderBook) {
    this.#book = book
  }

  list({ query, faultyPages }: PlatformCall): Answer {
    const limit = limitIn(query, 200)
    const since = query.get('updated_since') ?? ''
    check(/^(\d{4}-\d\d-\d\d \d\d:\d\d:\d\d)?$/.test(since), 'INVALID_UPDATED_SINCE')
    const start = query.get('page_cursor')
    const isPaged = query.get('pagination') === 'keyset-v1'
    check(start === null || isPaged, 'PAGINATION_MISSING')
    const after = start === null ? undefined : readCursor(start, since)
    // Times compare as text, which works because the year comes first. The start is inclusive, so
    // orders changed in that same second are sent again.
    const waiting = [...this.#book.orders.values()]
      .filter(order => order.updatedAt >= since && (!after || inOrder(after, order) < 0))
      .sort(inOrder)
    // A full page gets a cursor even if nothing follows: with 200 orders and a limit of 200, the
    // second page is empty.
    const { entries, isFull, last } = pageOf(waiting, limit, faultyPages)
    return answered(
      entries.map(order => order.record),
      isPaged
        ? {
            'x-pos-pagination': 'keyset-v1',
            ...(isFull && last && { 'x-pos-next-cursor': writeCursor(last, since) }),
          }
        : undefined,
    )
  }

  /** Takes one step at a time. The same status again is no step, and no fault: its answer may have been lost. */
  setStatus(orderId: string, { body }: PlatformCall): Answer {
    const order = this.#book.orders.get(orderId)
    check(order !== undefined, 'ORDER_NOT_FOUND', 404)
    const status = ONLINE_STATUSES.find(status => status === body.status)
    check(status !== undefined, 'INVALID_STATUS')
    const current = order.record.status as OnlineStatus
    if (status !== current) {
      // A status that a test set to something unknown has no next steps, so the change is refused.
      check(NEXT[current]?.includes(status), 'ILLEGAL_STATUS_STEP')
      order.statuses.push(status)
      this.#book.change(order, { status })
    }
    return answered(order.record)
  }
}

type Position = Pick<HeldOrder, 'updatedAt' | 'changed'>

/**
 * Times have whole seconds, so the change number separates orders that share one.
 */
const inOrder = (one: Position, other: Position): number =>
  one.updatedAt === other.updatedAt ? one.changed - other.changed : one.updatedAt < other.updatedAt ? -1 : 1

const writeCursor = ({ updatedAt, changed }: Position, since: string): string =>
  Buffer.from(JSON.stringify([since, updatedAt, changed])).toString('base64')

function readCursor(cursor: string, since: string): Position {
  const [startedAt, updatedAt, changed] = JSON.parse(Buffer.from(cursor, 'base64').toString() || '[]')
  // A cursor holds good just for the start time it was made with.
  check(startedAt === since, 'CURSOR_OF_ANOTHER_WALK')
  return { updatedAt, changed }
}
