import { webFailures } from '#contract/messages/web-failures.ts'
import { packArgument, WEB_CALL_HEADER, type WebCall } from '#contract/web-call.ts'
import { isSafeToRepeat } from './safe-to-repeat.ts'
import { announceSignedOut } from './signed-out.ts'

/** A refusal of these says that nobody is signed in, not that a session has ended. */
const SESSION_PROBES: ReadonlySet<string> = new Set(['auth:me', 'auth:restore'])

/** Sends one request of the desktop API to the server that served the page. */
export async function invoke(channel: string, ...args: unknown[]): Promise<unknown> {
  const call: WebCall = { channel, args: args.map(packArgument) }
  const { status, ok, text } = await post(JSON.stringify(call), isSafeToRepeat(channel))
  const body: { result?: unknown; error?: string } | null = JSON.parse(text)
  if (ok) return body?.result
  if (!SESSION_PROBES.has(channel) && (await hasSessionEnded(status))) announceSignedOut()
  else if (status === 413) throw new Error(webFailures.tooLarge.ar)
  throw new Error(body?.error ?? `HTTP ${status}`)
}

/** Without a session, a large call is refused for its size, so 413 can also mean that the session has ended. */
const hasSessionEnded = async (status: number): Promise<boolean> =>
  status === 401 || (status === 413 && (await invoke('auth:me')) === null)

async function post(
  body: string,
  safeToRepeat: boolean,
): Promise<{ status: number; ok: boolean; text: string }> {
  try {
    const response = await fetch(new URL('api/invoke', document.baseURI), {
      method: 'POST',
      credentials: 'same-origin',
      headers: { 'Content-Type': 'application/json', [WEB_CALL_HEADER]: '1' },
      body,
    })
    return { status: response.status, ok: response.ok, text: await response.text() }
  } catch {
    // the server may have carried it out all the same
    throw new Error((safeToRepeat ? webFailures.unreachable : webFailures.answerLost).ar)
  }
}
