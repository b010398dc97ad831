/*
 * Turns a request into a state that a component can render: loading first, then the value or a
 * readable message.
 */
import { useEffect, useState } from 'react'
import { toAuthError } from '#bridge/boundary-errors.ts'

export type Answer<Value> =
  | { readonly state: 'loading' }
  | { readonly state: 'failed'; readonly message: string }
  | { readonly state: 'ready'; readonly value: Value }

/** Asks the service process once, when the screen opens. `request` has to stay the same function. */
export function useRequest<Value>(request: () => Promise<Value>): Answer<Value> {
  const [answer, setAnswer] = useState<Answer<Value>>({ state: 'loading' })
  // An inline arrow function as `request` would be new on each render, so every answer would
  // render again and send another request, without end.
  useEffect(() => {
    let left = false
    const show = (next: Answer<Value>) => {
      if (!left) setAnswer(next)
    }
    request().then(
      value => show({ state: 'ready', value }),
      failure => show({ state: 'failed', message: toAuthError(failure).message }),
    )
    return () => {
      left = true
    }
  }, [request])
  return answer
}
