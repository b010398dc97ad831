import { exchange, type ReceivedAnswer } from '#main/runtime/index.ts'
import type { OnlineOrdersStore } from '../connection/online-orders-store.ts'

const TIMEOUT_MS = 10_000
/** Of a page of 200 orders with 20,000 characters each: ten times a large order, and still read in 30 ms. */
const MAX_ANSWER_LENGTH = 4_000_000
const MAX_REASON_LENGTH = 200

interface OrdersRequest {
  readonly method?: 'PATCH'
  readonly body?: unknown
  readonly signal?: AbortSignal | undefined
}

/** One request about orders. Any status is an answer; it fails when none comes. */
export async function askOrdersServer(
  store: OnlineOrdersStore,
  pathAndQuery: string,
  request: OrdersRequest,
): Promise<ReceivedAnswer> {
  const { serverUrl, tokenSet } = store.settings
  const token = store.token()
  if (serverUrl && tokenSet && !token) throw new Error('POS_TOKEN_UNREADABLE')
  if (!serverUrl || !token) throw new Error('NOT_CONFIGURED')
  const answer = await exchange(`${serverUrl}/api/pos/orders${pathAndQuery}`, {
    ...request,
    headers: { 'x-pos-token': token },
    timeoutMs: TIMEOUT_MS,
    longestAnswer: MAX_ANSWER_LENGTH,
  })
  store.clock.read(answer.headers)
  // a refusal is stored, and could quote what it refuses
  return answer.ok ? answer : { ...answer, text: answer.text.replaceAll(token, '…') }
}

/** What a refusal says, unless it comes with more than plain fields: that could be the customer's order. */
export function refusalText({ status, text, json }: ReceivedAnswer): string {
  const isPlain = Object.values(Object(json)).every(value => typeof value !== 'object')
  return isPlain ? `HTTP ${status} ${text.slice(0, MAX_REASON_LENGTH)}` : `HTTP ${status}`
}
