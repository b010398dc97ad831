import { setImmediate } from 'node:timers/promises'
import { sumOf } from '#common/sum-of.ts'
import { setTimer } from '../time/clock.ts'

interface OutgoingRequest {
  readonly method?: 'GET' | 'POST' | 'PATCH'
  readonly headers?: Readonly<Record<string, string>>
  /** Sent as JSON. */
  readonly body?: unknown
  /** Sent instead: a JSON text so long that writing and sending it at once would hold the process. */
  readonly bodyInPieces?: readonly Uint8Array[]
  /** For the whole exchange; of a body in pieces, it counts from the last piece that the line has taken. */
  readonly timeoutMs: number
  readonly signal?: AbortSignal | undefined
  /** In characters. */
  readonly longestAnswer: number
}

export interface ReceivedAnswer {
  readonly status: number
  readonly statusText: string
  readonly ok: boolean
  readonly headers: Headers
  readonly text: string
  /** Undefined when the text is no JSON. */
  readonly json: unknown
}

/**
 * One request and its whole answer, whatever the status. It fails with a text that says why no answer came, and which
 * holds none of the headers; a timeout is a "TimeoutError". Redirects are refused: they would take the headers' secrets
 * to another server.
 */
export async function exchange(url: string, request: OutgoingRequest): Promise<ReceivedAnswer> {
  const { method = 'GET', headers = {}, body, bodyInPieces, timeoutMs, signal, longestAnswer } = request
  const limit = new AbortController()
  const startTimer = () =>
    setTimer(timeoutMs, () =>
      limit.abort(new DOMException(`Request timeout after ${timeoutMs} ms`, 'TimeoutError')),
    )
  let cancel: (() => void) | undefined = startTimer()
  const startAgain = () => {
    if (!cancel) return // answered before all of the body was sent
    cancel()
    cancel = startTimer()
  }
  try {
    assertSendable(headers)
    const response = await fetch(url, {
      method,
      headers: { ...headers, ...lengthOf(bodyInPieces), 'content-type': 'application/json' },
      ...(body !== undefined && { body: JSON.stringify(body) }),
      ...(bodyInPieces && { body: oneByOne(bodyInPieces, startAgain), duplex: 'half' }),
      redirect: 'error',
      signal: signal ? AbortSignal.any([signal, limit.signal]) : limit.signal,
    })
    const text = await readText(response, longestAnswer)
    const { status, statusText, ok, headers: answered } = response
    return { status, statusText, ok, headers: answered, text, json: parsed(text) }
  } catch (failure) {
    signal?.throwIfAborted()
    limit.signal.throwIfAborted()
    throw new Error(reasonOf(failure))
  } finally {
    cancel?.()
    cancel = undefined
  }
}

const lengthOf = (pieces?: readonly Uint8Array[]) =>
  pieces && { 'content-length': String(sumOf(pieces, piece => piece.length)) }

/** All of them would be written in one go, if the other side reads as fast. */
function oneByOne(pieces: readonly Uint8Array[], onTaken: () => void): ReadableStream<Uint8Array> {
  const left = pieces.values()
  return new ReadableStream({
    async pull(stream) {
      onTaken()
      await setImmediate()
      const { value, done } = left.next()
      if (done) stream.close()
      else stream.enqueue(value)
    },
  })
}

/** fetch would quote a bad value in its message, and the value may be a token. */
function assertSendable(headers: Readonly<Record<string, string>>): void {
  // not imported: an import of node:http loads all of fetch at the start, 5 MB in a shop that sends nothing
  const { validateHeaderValue } = process.getBuiltinModule('node:http')
  for (const [name, value] of Object.entries(headers)) validateHeaderValue(name, value)
}

/** The body as text; fails as soon as it is longer than allowed. */
async function readText(response: Response, longest: number): Promise<string> {
  const decoder = new TextDecoder()
  let text = ''
  for await (const chunk of response.body ?? []) {
    text += decoder.decode(chunk, { stream: true })
    if (text.length > longest) throw new Error('The answer is too long.')
  }
  return text + decoder.decode()
}

function parsed(json: string): unknown {
  try {
    return JSON.parse(json)
  } catch {
    return undefined
  }
}

/** fetch itself says only "fetch failed". If a host with two addresses refuses, its cause has a code and no text. */
export function reasonOf(failure: unknown): string {
  const reason = failure instanceof Error && failure.cause instanceof Error ? failure.cause : failure
  if (!(reason instanceof Error)) return 'Unknown error'
  return reason.message || ('code' in reason ? String(reason.code) : reason.name)
}
