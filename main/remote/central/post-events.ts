import { z } from 'zod'
import {
  assertSecureBaseUrl,
  type BackendConfig,
  exchange,
  reasonOf,
  type SyncOutcome,
  type WaitingSyncEvent,
} from '#main/runtime/index.ts'
import type { DeviceKey } from '../device/device-key.ts'

export interface CentralServer {
  readonly backend: BackendConfig
  /** Asked at every use: a device may be registered, or its key replaced, while the shop trades. */
  readonly deviceKey: () => DeviceKey | undefined
}

/** Room for 4,000 characters of every event. */
const MAX_ANSWER_LENGTH = 200_000

const answerSchema = z.object({ results: z.array(z.unknown()) })
const resultSchema = z.object({
  event_id: z.string(),
  status: z.unknown(),
  error: z.string().min(1).catch('UNKNOWN'),
})
type EventResult = z.infer<typeof resultSchema>

/** Sends the events' body in one request, and says what became of each. Rejects only when the signal aborts. */
export async function postEvents(
  server: CentralServer,
  events: readonly WaitingSyncEvent[],
  body: readonly Uint8Array[],
  signal: AbortSignal,
): Promise<SyncOutcome[]> {
  let results: EventResult[]
  try {
    results = await post(server, body, signal)
  } catch (failure) {
    signal.throwIfAborted()
    return events.map(() => ({ kind: 'unanswered', error: reasonOf(failure) }))
  }
  const byEvent = Map.groupBy(results, result => result.event_id)
  return events.map(({ eventId }) => outcomeOf(byEvent.get(eventId)))
}

function outcomeOf([result, ...more]: readonly EventResult[] = []): SyncOutcome {
  if (!result || more.length > 0) return { kind: 'rejected', error: 'SYNC_MISSING_OR_AMBIGUOUS_ACK' }
  if (result.status === 'APPLIED') return { kind: 'applied' }
  if (result.status === 'DUPLICATE') return { kind: 'duplicate' }
  return { kind: 'rejected', error: result.error }
}

/** The server's results. Fails with the text that is stored with the events. */
async function post(
  { backend, deviceKey }: CentralServer,
  bodyInPieces: readonly Uint8Array[],
  signal: AbortSignal,
): Promise<EventResult[]> {
  const key = deviceKey()
  if (!key) throw new Error('SYNC_DEVICE_NOT_REGISTERED')
  assertSecureBaseUrl(backend)
  const { status, json } = await exchange(`${backend.baseUrl}/api/v1/sync/push.php`, {
    method: 'POST',
    headers: { 'X-Device-Key': key.apiKey },
    bodyInPieces,
    timeoutMs: backend.timeoutMs,
    signal,
    longestAnswer: MAX_ANSWER_LENGTH,
  }).catch(failure => {
    const isTimeout = failure instanceof Error && failure.name === 'TimeoutError'
    throw new Error(isTimeout ? 'SYNC_TIMEOUT' : `SYNC_NETWORK: ${reasonOf(failure)}`)
  })
  if (status === 429) throw new Error('SYNC_RATE_LIMITED')
  if (status >= 500) throw new Error(`SYNC_SERVER_HTTP_${status}`)
  const answer = answerSchema.safeParse(json).data
  if (status !== 200 || !answer) throw new Error(`SYNC_BAD_RESPONSE: HTTP ${status}`)
  return answer.results.flatMap(result => resultSchema.safeParse(result).data ?? [])
}
