import { useCallback, useEffect, useRef, useState } from 'react'
import { toAuthError } from '#bridge/boundary-errors.ts'
import { currentDirection } from './language.ts'

interface State<Value> {
  /** The latest result; kept when a later request fails. */
  readonly value: Value | undefined
  /** The parameters (`question`) that `value` was loaded with, as JSON. */
  readonly answered: string | undefined
  readonly error: string | undefined
  readonly isBusy: boolean
}

const UNASKED = { value: undefined, answered: undefined, error: undefined, isBusy: true }

export interface Requested<Value> extends State<Value> {
  /** Whether `value` answers another question than the first: a list opens with all it has. */
  readonly isNarrowed: boolean
  /** Repeats the request immediately. Never rejects: a failure goes to `error`. */
  readonly reload: () => Promise<void>
  readonly clearError: () => void
}

/** The debounce for search fields. */
export const TYPING_PAUSE_MS = 180

/**
 * Sends the request on mount and whenever a parameter in `question` changes, debounced by `waitMs`. Stale
 * responses are dropped.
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
  const [firstKey] = useState(key)
  // biome-ignore lint/correctness/useExhaustiveDependencies: `key` reloads when the parameters change
  useEffect(() => {
    const waiting = setTimeout(reload, waitMs)
    return () => clearTimeout(waiting)
  }, [key, waitMs, reload])
  useEffect(
    () => () => {
      asked.current++ // on unmount, drop the pending response
    },
    [],
  )
  const clearError = () => setState(state => ({ ...state, error: undefined }))
  const isNarrowed = state.answered !== undefined && state.answered !== firstKey
  return { ...state, isNarrowed, reload, clearError }
}
