import { useState } from 'react'
import { toAuthError } from '#bridge/boundary-errors.ts'
import { isUnanswered } from './is-unanswered.ts'

/**
 * Remembers what an open form has sent and the service may have stored: all but what was refused. To put a value back
 * after that is a change, so `changedFields` has to know of it.
 */
export function useSent<Entries>() {
  const [sent, setSent] = useState<readonly Entries[]>([])

  async function sending<Answer>(entries: Entries, request: Promise<Answer>): Promise<Answer> {
    const remember = () => setSent(sent => [...sent, entries])
    try {
      const answer = await request
      remember()
      return answer
    } catch (failure) {
      if (isUnanswered(toAuthError(failure))) remember()
      throw failure
    }
  }
  return {
    /** If a form closes with any, the list behind it may be out of date. */
    sent,
    sending,
    /** For a form that stays open, once it shows what is stored. */
    forget: () => setSent([]),
  }
}
