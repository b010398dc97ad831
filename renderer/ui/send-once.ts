import type { ReactNode } from 'react'
import { toAuthError } from '#bridge/boundary-errors.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import { isUnanswered } from './is-unanswered.ts'

/** Sends a request that moves money or goods. The service carries out each key once. */
type Sending<Answer = unknown> = (key: string) => Promise<Answer>

/** What was entered, and a form's fields as they showed it, or what they are made from. */
interface Entries<Answer = unknown, Fields = unknown> {
  readonly send: Sending<Answer>
  readonly fields?: Fields
}

interface Unanswered {
  readonly key: string
  /** All that went out under the key: the user may have changed the entries in between. */
  readonly sent: readonly Entries[]
}

export interface Sent<Answer> {
  readonly answer: Answer
  /** The answer is to what was entered before, not to these entries, of which nothing was recorded. */
  readonly isEarlier: boolean
}

/** By what they are about. They outlive their form, and a sign-in in between, but not a reload. */
const unanswered = new Map<string, Unanswered>()

/** What `guardUnanswered` was called for. */
const guarded = new Set<string>()

/**
 * Sends one press of a button. If no answer comes, the next press about the same matter has the same key, so that it
 * is recorded once however often it is sent.
 */
export async function sendOnce<Answer>(
  about: string,
  send: Sending<Answer>,
  fields?: unknown,
): Promise<Sent<Answer>> {
  const { key, sent } = unanswered.get(about) ?? { key: crypto.randomUUID(), sent: [] }
  try {
    const answer = await send(key)
    forgetUnanswered(about)
    return { answer, isEarlier: false }
  } catch (failure) {
    const refusal = toAuthError(failure)
    if (isUnanswered(refusal)) {
      unanswered.set(about, { key, sent: [...sent, { send, fields }] })
      if (isWebClient) addEventListener('beforeunload', holdPage)
    } else if (refusal.isRecorded === false) forgetUnanswered(about)
    if (!refusal.isRecorded) throw failure
    // safe cast: as below
    const answer = (await answerToEarlier(sent, key, failure)) as Answer
    forgetUnanswered(about)
    return { answer, isEarlier: true }
  }
}

/** What was last sent about this matter, if it has no answer yet. */
export const unansweredEntries = <Answer, Fields = ReactNode>(
  about: string,
): Entries<Answer, Fields> | undefined =>
  // safe cast: only requests of the same form are about the same matter
  unanswered.get(about)?.sent.at(-1) as Entries<Answer, Fields> | undefined

/** Sending this again settles the matter. */
export const unansweredAbout = (about: string): Sending | undefined => unansweredEntries(about)?.send

/** Gives up what has no answer: the next press about this matter is a new one. */
export const forgetUnanswered = (about: string): void => void unanswered.delete(about)

/**
 * While this shows and has no answer, the browser asks before it reloads the page, which would forget the key. Returns
 * what to call when it shows no more.
 */
export function guardUnanswered(about: string): () => void {
  guarded.add(about)
  return () => void guarded.delete(about)
}

function holdPage(event: BeforeUnloadEvent): void {
  if ([...guarded].some(about => unanswered.has(about))) event.preventDefault()
}

async function answerToEarlier(sent: readonly Entries[], key: string, refusal: unknown): Promise<unknown> {
  for (const { send } of sent) {
    try {
      return await send(key)
    } catch (failure) {
      if (!toAuthError(failure).isRecorded) throw failure
    }
  }
  throw refusal
}
