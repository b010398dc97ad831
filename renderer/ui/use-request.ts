import { useCallback, useEffect, useRef, useState } from 'react'
import { toAuthError } from '#bridge/boundary-errors.ts'
import { currentDirection } from './language.ts'

interface State<Value> {
  /** The last answer; a later failure leaves it in place. */
  readonly value: Value | undefined
  /** The question that the value answers, as text. */
  readonly answered: string | undefined
  readonly error: string | undefined
  readonly isBusy: boolean
}

const UNASKED = { value: undefined, answered: undefined, error: undefined, isBusy: true }

export interface Requested<Value> extends State<Value> {
  /** Asks again at once. It never fails: what goes wrong stands in `error`. */
  readonly reload: () => Promise<void>
}

/** How long a filter waits for the next keystroke before it asks. */
export const TYPING_PAUSE_MS = 180

/**
 * Asks the service process when the screen opens, and whenever a part of the question changes. An answer to
 * an older question is dropped.
 */
export function useRequest<Value, const Question extends readonly (string | number | boolean | undefined)[]>(
  ask: (...question: NoInfer<Question>) => Promise<Value>,
  question: Question,
  waitMs = 0,
): Requested<Value> {
  const [state, setState] = useState<State<Value>>(UNASKED)
  const latest = useRef({ ask, question })
  latest.current = { ask, question }
  const asked = useRef(0)

  const reload = useCallback(async () => {
    const turn = ++asked.current
    const show = (change: Partial<State<Value>>) => {
      if (turn === asked.current) setState(state => ({ ...state, ...change }))
    }
    show({ error: undefined, isBusy: true })
    try {
      const { ask, question } = latest.current
      const value = await ask(...question)
      show({ value, answered: JSON.stringify(question), isBusy: false })
    } catch (failure) {
      show({ error: toAuthError(failure, currentDirection()).message, isBusy: false })
    }
  }, [])

  const key = JSON.stringify(question)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for the question
  useEffect(() => {
    const waiting = setTimeout(reload, waitMs)
    return () => clearTimeout(waiting)
  }, [key, waitMs, reload])
  useEffect(
    () => () => {
      asked.current++ // nobody looks at the answer any more
    },
    [],
  )
  return { ...state, reload }
}
