import { toAuthError } from '#bridge/boundary-errors.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import type { AuthErrorCode } from '#contract/error-payload.ts'
import { isUnanswered } from './is-unanswered.ts'

/** Sends a request that moves money or goods. The service carries out each key once. */
type Sending<Answer = unknown> = (key: string) => Promise<Answer>

interface Unanswered {
  readonly key: string
  /** All that went out under the key: the user may have changed the entries in between. */
  readonly sendings: readonly Sending[]
}

export interface Sent<Answer> {
  readonly answer: Answer
  /** The answer is to what was entered before, not to these entries, of which nothing was recorded. */
  readonly isEarlier: boolean
}

/** By what they are about. They outlive their form, and a sign-in in between, but not a reload. */
const unanswered = new Map<string, Unanswered>()

/**
 * Sends one press of a button. If no answer comes, the next press about the same matter has the same key, so that it
 * is recorded once however often it is sent.
 */
export async function sendOnce<Answer>(about: string, send: Sending<Answer>): Promise<Sent<Answer>> {
  const { key, sendings } = unanswered.get(about) ?? { key: crypto.randomUUID(), sendings: [] }
  try {
    const answer = await send(key)
    forgetUnanswered(about)
    return { answer, isEarlier: false }
  } catch (failure) {
    const refusal = toAuthError(failure)
    if (isUnanswered(refusal)) keep(about, { key, sendings: [...sendings, send] })
    if (!refusal.isRecorded) throw failure
    // safe cast: only requests for the same kind of document are about the same matter
    const answer = (await answerToEarlier(sendings, key, failure)) as Answer
    forgetUnanswered(about)
    return { answer, isEarlier: true }
  }
}

/**
 * Sends what has no answer again, as it was last entered. If the service refuses it, there is nothing left to wait for.
 */
export async function sendAgain<Answer>(about: string): Promise<Sent<Answer>> {
  try {
    // safe cast: as above
    return await sendOnce(about, unansweredAbout(about) as Sending<Answer>)
  } catch (failure) {
    if (REFUSED.has(toAuthError(failure).code)) forgetUnanswered(about)
    throw failure
  }
}

/** Not those of a session that has ended or a right that is missing: another sign-in can still send it. */
const REFUSED: ReadonlySet<AuthErrorCode> = new Set(['VALIDATION_FAILED', 'AUTH_NOT_FOUND'])

/** What was sent about this matter and has no answer yet; sending it again settles it. */
export const unansweredAbout = (about: string): Sending | undefined => unanswered.get(about)?.sendings.at(-1)

/** Gives up what has no answer: the next press about this matter is a new one. */
export function forgetUnanswered(about: string): void {
  if (unanswered.delete(about) && unanswered.size === 0) removeEventListener('beforeunload', holdPage)
}

async function answerToEarlier(
  sendings: readonly Sending[],
  key: string,
  refusal: unknown,
): Promise<unknown> {
  for (const send of sendings) {
    try {
      return await send(key)
    } catch (failure) {
      if (!toAuthError(failure).isRecorded) throw failure
    }
  }
  throw refusal
}

function keep(about: string, request: Unanswered): void {
  unanswered.set(about, request)
  if (isWebClient) addEventListener('beforeunload', holdPage)
}

/** The browser asks before it reloads the page, which would forget the keys. */
const holdPage = (event: BeforeUnloadEvent) => event.preventDefault()
