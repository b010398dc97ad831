/*
 * Builds the query for a page of changed orders and checks the answer to it. Both readers throw on
 * a refused or malformed answer, and cursorAfter goes through ordersOn, so such an answer never
 * yields a cursor.
 */
import type { ReceivedAnswer } from '#main/runtime/index.ts'

export const TOKEN_REJECTED = 'POS_TOKEN_REJECTED'
const PAGE = 200
const PAGINATION = 'keyset-v1'

/** One page of the orders that have changed since a time. */
export function pageQuery(updatedSince: string, pageCursor: string | null): string {
  const parameters = {
    limit: String(PAGE),
    updated_since: updatedSince,
    pagination: PAGINATION,
    ...(pageCursor && { page_cursor: pageCursor }),
  }
  return `?${Object.entries(parameters)
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join('&')}`
}

export function ordersOn({ status, ok, json }: ReceivedAnswer): readonly unknown[] {
  if (status === 401) throw new Error(TOKEN_REJECTED)
  if (!ok || !Array.isArray(json)) throw new Error(`SERVER_HTTP_${status}`)
  return json
}

/** The cursor of the page after this one; null after the last. */
export function cursorAfter(page: ReceivedAnswer, pageCursor: string | null): string | null {
  // A page of 199 ends the walk whatever its headers say; one of exactly 200 must name a next
  // cursor, even if that page turns out empty.
  if (ordersOn(page).length < PAGE) return null
  const next = page.headers.get('x-pos-next-cursor')
  if (page.headers.get('x-pos-pagination') !== PAGINATION || !next) throw new Error('PAGINATION_UNSUPPORTED')
  // Following the same cursor would fetch the same page again and again.
  if (next === pageCursor) throw new Error('PAGINATION_STALLED')
  return next
}
