import type { ChannelEntry } from '#contract/channel.ts'
import { channels } from '#contract/channels.ts'
import { webFailures } from '#contract/messages/web-failures.ts'
import { packArgument, WEB_CALL_HEADER, type WebCall } from '#contract/web-call.ts'
import type { Invoke } from './desktop-api.ts'
import { announceSignedOut } from './signed-out.ts'

/** A refusal of these says that nobody is signed in, not that a session has ended. */
const SESSION_PROBES: ReadonlySet<ChannelEntry> = new Set([channels.authMe, channels.authRestore])

/** How long a request with a key is sent again by itself, and how long one sending may stay silent. */
const REPEATED_MS = 40_000
const SILENT_MS = 15_000
/** How long the server may stay silent at the first and the second sending of a look-up, and the pause between them. */
const LOOK_UP_MS = { first: 3000, pause: 1000, second: 6000 }
/** On a slow line. An entry can carry an invoice of several megabytes. */
const CHARACTERS_PER_MS = 30
const MAX_PAUSE_MS = 4000

interface Answer {
  readonly status: number
  readonly ok: boolean
  readonly text: string
  /** An earlier sending had no answer, so a refusal for want of a session doesn't say that nothing was recorded. */
  readonly wasLostBefore?: boolean
}

/** Sends one request of the desktop API to the server that served the page. */
export const invoke: Invoke = async (row, ...[payload, key]) => {
  const call: WebCall = { channel: row.channel, args: row.request ? [packArgument(payload)] : [], key }
  const { status, ok, text, wasLostBefore } = await answerTo(row, call)
  const body: { result?: unknown; error?: string } | null = JSON.parse(text)
  if (ok) return body?.result
  if (!SESSION_PROBES.has(row) && (await hasSessionEnded(status))) {
    announceSignedOut()
    if (wasLostBefore) throw new Error(webFailures.unansweredYet.ar)
  } else if (status === 413) throw new Error(webFailures.tooLarge.ar)
  throw new Error(body?.error ?? `HTTP ${status}`)
}

/** Without a session, a large call is refused for its size, so 413 can also mean that the session has ended. */
const hasSessionEnded = async (status: number): Promise<boolean> =>
  status === 401 || (status === 413 && (await invoke(channels.authMe)) === null)

async function answerTo(row: ChannelEntry, call: WebCall): Promise<Answer> {
  const body = JSON.stringify(call)
  if (call.key !== undefined || (row.keyInPayload && hasRequestKey(call.args[0]))) return repeatedly(body)
  const answer = row.isLookUp ? await soon(body) : await post(body)
  if (answer) return answer
  // the server may have carried it out all the same
  const mayRepeat = row.does === 'reads' || row.mayRepeat
  throw new Error((mayRepeat ? webFailures.unreachable : webFailures.answerLost).ar)
}

const hasRequestKey = (payload: unknown): boolean =>
  typeof payload === 'object' &&
  payload !== null &&
  'requestKey' in payload &&
  payload.requestKey !== undefined

/** Sent again when the server stays silent, or isn't there: a broken connection is often back in a second. */
async function soon(body: string): Promise<Answer | undefined> {
  const answer = await post(body, LOOK_UP_MS.first)
  if (answer && answer.status < 500) return answer
  await delay(LOOK_UP_MS.pause)
  return post(body, LOOK_UP_MS.second)
}

/** The server carries out a key once, however often it is sent. */
async function repeatedly(body: string): Promise<Answer> {
  const upload = Math.ceil(body.length / CHARACTERS_PER_MS)
  const end = performance.now() + REPEATED_MS + upload
  let wasLostBefore = false
  for (let pause = 250; performance.now() < end; pause = Math.min(2 * pause, MAX_PAUSE_MS)) {
    const answer = await post(body, SILENT_MS + upload)
    if (answer && answer.status < 500) return { ...answer, wasLostBefore }
    wasLostBefore = true // above 500, the proxy or a starting server has answered
    await delay(pause)
  }
  throw new Error(webFailures.unansweredYet.ar)
}

const delay = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))

/** Undefined if no answer, or only a part of one, has come back. A long answer may take its time, if it keeps coming. */
async function post(body: string, silentMs?: number): Promise<Answer | undefined> {
  const silence = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const listen = () => {
    clearTimeout(timer)
    if (silentMs !== undefined) timer = setTimeout(() => silence.abort(), silentMs)
  }
  try {
    listen()
    const response = await fetch(new URL('api/invoke', document.baseURI), {
      method: 'POST',
      credentials: 'same-origin',
      headers: { 'Content-Type': 'application/json', [WEB_CALL_HEADER]: '1' },
      body,
      signal: silence.signal,
    })
    return { status: response.status, ok: response.ok, text: await textOf(response, listen) }
  } catch {
    return undefined
  } finally {
    clearTimeout(timer)
  }
}

async function textOf(response: Response, onPart: () => void): Promise<string> {
  const parts = response.body?.pipeThrough(new TextDecoderStream()).getReader()
  let text = ''
  for (let part = await parts?.read(); part?.value !== undefined; part = await parts?.read()) {
    onPart()
    text += part.value
  }
  return text
}
