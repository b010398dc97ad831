/*
 * Lets tests call the request router directly, with requests and answers typed by channel.
 * testClient sends each request through a wrapper, which by default just calls it; testBrowser
 * supplies one that runs it in a web request context with its own cookie. Failures pass through
 * refusalIn, so a test can expect a domain error instead of its serialised message.
 */
import { randomUUID } from 'node:crypto'
import type { AnswerOf } from '#contract/channel.ts'
import { type channels, rowOf } from '#contract/channels.ts'
import { AuthDomainError } from '#contract/domain-error.ts'
import { readDomainErrorPayload } from '#contract/error-payload.ts'
import { hashToken } from '#main/access/index.ts'
import { getDiagnostics, type RequestRouter, runInWebRequest } from '#main/runtime/index.ts'
import { PASSWORD } from './test-staff.ts'

type Entry = (typeof channels)[keyof typeof channels]
type Channel = Entry['channel']
type Answer<Name> = AnswerOf<Extract<Entry, { channel: Name }>>

/** Sends requests as the window does. A refusal comes back as the error that the service threw. */
export function testClient(
  router: Pick<RequestRouter, 'request'>,
  around = <Result>(send: () => Result): Result => send(),
) {
  const request = async <Name extends Channel>(channel: Name, payload?: unknown): Promise<Answer<Name>> => {
    try {
      // Each call gets a fresh key, so two equal requests count as separate ones. Channels that
      // take no key get a falsy value.
      const key = rowOf(channel)?.takesKey && randomUUID()
      // safe cast: the channel's entry types its handler's result
      const answer = await around(() => router.request(channel, payload, () => {}, key))
      // Such an answer goes through JSON and back, which leaves plain values to compare.
      const mayBePacked = rowOf(channel)?.answeredInPieces
      return (mayBePacked ? JSON.parse(JSON.stringify(answer)) : answer) as Answer<Name>
    } catch (failure) {
      throw refusalIn(failure)
    }
  }
  return {
    request,
    signIn: (username: string, password = PASSWORD) => request('auth:login', { username, password }),
  }
}

/** A browser with its own cookie. */
export function testBrowser(router: RequestRouter) {
  // The context writes to this object and the caller receives the same one, so a test can read or
  // replace the token between requests.
  const cookie: { token?: string } = {}
  const client = testClient(router, send => {
    // Built anew for each request, so a token set by signing in is hashed for the next one.
    // Setting undefined clears it.
    const context = {
      tokenHash: cookie.token && hashToken(cookie.token),
      deviceLabel: 'browser test',
      setSessionToken(token?: string) {
        cookie.token = token
      },
    }
    return runInWebRequest(context, send)
  })
  return { ...client, cookie }
}

/**
 * Only an error whose message starts with a brace is read as a payload; anything else is returned
 * unchanged. Without a label, the message serves for both languages.
 */
function refusalIn(failure: unknown): unknown {
  if (!(failure instanceof Error) || !failure.message.startsWith('{')) return failure
  const payload = readDomainErrorPayload(JSON.parse(failure.message))
  if (!payload) return failure
  const { code, message, field, isRecorded, label = { en: message, ar: message } } = payload
  const refusal = new AuthDomainError(code, label, { field, isRecorded })
  refusal.message = message
  // this code hides an unexpected failure, whose real message is in the log
  if (code === 'DATABASE_UNAVAILABLE')
    refusal.cause = getDiagnostics().find(entry => entry.level === 'error' && !entry.message.startsWith('{'))
  return refusal
}
