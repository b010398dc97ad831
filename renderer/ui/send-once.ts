import type { ReactNode } from 'react'
import { toAuthError } from '#bridge/boundary-errors.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import { isUnanswered } from './is-unanswered.ts'

/** Sends a request that moves money or goods. The service carries out each key once. */
type Sending<Answer = unknown> = (key: string) => Promise<Answer>

/** What was entered, and a form's fields as they showed it. */
interface Entries<Answer = unknown> {
  readonly send: Sending<Answer>
  readonly fields?: ReactNode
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

/** Those that still show on the screen. */
const shown = new Set<string>()

/**
 * Sends one press of a button. If no answer comes, the next press about the same matter has the same key, so that it
 * is recorded once however often it is sent.
 */
export async function sendOnce<Answer>(
  about: string,
  send: Sending<Answer>,
  fields?: ReactNode,
): Promise<Sent<Answer>> {
  const { key, sent } = unanswered.get(about) ?? { key: crypto.randomUUID(), sent: [] }
  try {
    const answer = await send(key)
    forgetUnanswered(about)
    return { answer, isEarlier: false }
  } catch (failure) {
    const refusal = toAuthError(failure)
    if (isUnanswered(refusal)) keep(about, { key, sent: [...sent, { send, fields }] })
    else if (refusal.isRecorded === false) forgetUnanswered(about)
    if (!refusal.isRecorded) throw failure
    // safe cast: as below
    const answer = (await answerToEarlier(sent, key, failure)) as Answer
    forgetUnanswered(about)
    return { answer, isEarlier: true }
  }
}

/** What was last sent about this matter, if it has no answer yet. */
export const unansweredEntries = <Answer>(about: string): Entries<Answer> | undefined =>
  // safe cast: only requests for the same kind of document are about the same matter
  unanswered.get(about)?.sent.at(-1) as Entries<Answer> | undefined

/** Sending this again settles the matter. */
export const unansweredAbout = (about: string): Sending | undefined => unansweredEntries(about)?.send

/** Gives up what has no answer: the next press about this matter is a new one. */
export function forgetUnanswered(about: string): void {
  unanswered.delete(about)
  leaveUnanswered(about)
}

/** Its form is closed. It can still be sent again there, but the browser needn't ask before it reloads the page. */
export function leaveUnanswered(about: string): void {
  if (shown.delete(about) && shown.size === 0) removeEventListener('beforeunload', holdPage)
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

function keep(about: string, request: Unanswered): void {
  unanswered.set(about, request)
  shown.add(about)
  if (isWebClient) addEventListener('beforeunload', holdPage)
}

/** The browser asks before it reloads the page, which would forget the keys. */
const holdPage = (event: BeforeUnloadEvent) => event.preventDefault()
