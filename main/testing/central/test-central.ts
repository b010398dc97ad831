/*
 * Plays the central server for sync tests: it accepts a push of events, checks it strictly and
 * remembers what it has applied. `answer` refuses a whole push by throwing, while `#take` settles
 * each event by itself and gives it a status. Applied events stay for the life of the server; the
 * refusals that a test sets last until `behave()`.
 */
import { isDeepStrictEqual } from 'node:util'
import { z } from 'zod'
import { type Answer, EarlyAnswer } from '../loopback/answer.ts'
import { type ReceivedRequest, TestServer } from '../loopback/test-server.ts'
import { newSecret } from '../platform/secrets.ts'

const text = z.string().min(1)

/**
 * Strict, so a field that isn't listed here fails the whole push, just as a missing one does.
 */
const eventSchema = z.strictObject({
  event_id: z.uuid(),
  entity_type: text,
  entity_id: text,
  operation: text,
  occurred_at: z.string().regex(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/),
  payload: z.record(z.string(), z.unknown()),
})
type CentralEvent = z.infer<typeof eventSchema>

/**
 * A push of 51 events is answered with 400, and so is an empty one.
 */
const pushSchema = z.strictObject({ events: z.array(eventSchema).min(1).max(50) })

/** `await using central = await startTestCentral()` */
export async function startTestCentral(): Promise<TestCentral> {
  const central = new TestCentral()
  await central.listening
  return central
}

/** The central server on the loopback, with one registered device. */
class TestCentral extends TestServer {
  readonly device = { deviceId: 'till-1', companyId: 'shop-1', apiKey: newSecret() }
  /**
   * A map keeps the order of insertion, which is the order that `events` promises.
   */
  readonly #applied = new Map<string, CentralEvent>()
  #refusals: { isMeant: (event: CentralEvent) => boolean; error: string }[] = []

  get backend() {
    return { baseUrl: this.url, timeoutMs: 8000 }
  }

  /** What it has applied, in that order. */
  get events(): readonly CentralEvent[] {
    return [...this.#applied.values()]
  }

  /** Refuses such events until `behave()`. */
  refuse(isMeant: (event: CentralEvent) => boolean, error: string): void {
    this.#refusals.push({ isMeant, error })
  }

  override behave(): void {
    super.behave()
    // Only the refusals go; what was applied remains, and is still known as a duplicate.
    this.#refusals = []
  }

  protected override receive(request: ReceivedRequest): ReceivedRequest {
    return request
  }

  protected override answer({ call, headers, body }: ReceivedRequest): Answer {
    if (call !== 'POST /api/v1/sync/push.php') throw refused(404, 'NOT_FOUND')
    if (headers['x-device-key'] !== this.device.apiKey) throw refused(401, 'DEVICE_KEY_REJECTED')
    if (headers['content-type'] !== 'application/json') throw refused(415, 'NOT_JSON')
    const push = pushSchema.safeParse(JSON.parse(body))
    if (!push.success) throw refused(400, z.prettifyError(push.error))
    // Events are taken one after another. If the third is refused with 409, the first two stay
    // applied, and sending them again gives DUPLICATE.
    return { status: 200, body: { results: push.data.events.map(event => this.#take(event)) } }
  }

  #take(event: CentralEvent) {
    const { event_id } = event
    // Looked up before the refusals, so an event that was applied once is a duplicate even if a
    // refusal now fits it. A rejected event isn't stored and can be applied later.
    const known = this.#applied.get(event_id)
    if (known && !isDeepStrictEqual(known, event)) throw refused(409, `Event ${event_id} has changed`)
    if (known) return { event_id, status: 'DUPLICATE' }
    const refusal = this.#refusals.find(({ isMeant }) => isMeant(event))
    if (refusal) return { event_id, status: 'REJECTED', error: refusal.error }
    this.#applied.set(event_id, event)
    return { event_id, status: 'APPLIED' }
  }
}

export type { TestCentral }

const refused = (status: number, error: string) => new EarlyAnswer({ status, body: { error } })
