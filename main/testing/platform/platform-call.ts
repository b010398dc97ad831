import { type Answer, EarlyAnswer } from '../loopback/answer.ts'
import type { Fields } from './order-book.ts'

/** A request as the desks of the platform read it. */
export interface PlatformCall {
  /** "POST /ack", without a query. */
  readonly name: string
  readonly query: URLSearchParams
  readonly header: (name: string) => string | undefined
  /** The object that was sent; empty without a body. */
  readonly body: Fields
  readonly faultyPages: FaultyPages | undefined
}

/** A page holds entries twice, or has them in another order. */
export type FaultyPages = 'repeat' | 'reorder'

export const refused = (status: number, error: string) => new EarlyAnswer({ status, body: { error } })
export const answered = (body: unknown, headers?: Answer['headers']): Answer => ({
  status: 200,
  headers,
  body,
})

export function check(holds: boolean, error: string, status = 400): asserts holds {
  if (!holds) throw refused(status, error)
}

export const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== ''

export function limitIn(query: URLSearchParams, highest: number): number {
  const limit = Number(query.get('limit'))
  check(Number.isInteger(limit) && limit >= 1 && limit <= highest, 'INVALID_LIMIT')
  return limit
}

export function pageOf<Entry>(waiting: readonly Entry[], limit: number, faulty: FaultyPages | undefined) {
  const read = waiting.slice(0, faulty === 'repeat' ? limit >> 1 : limit)
  const entries = faulty === 'repeat' ? [...read, ...read] : read
  return {
    last: read.at(-1),
    isFull: entries.length === limit,
    entries: faulty === 'reorder' ? entries.toReversed() : entries,
  }
}
