import { useEffect, useRef } from 'react'
import { refusalText } from '#renderer/ui/refusal-text.ts'
import { useAction } from '#renderer/ui/use-action.ts'

/**
 * A print or a PDF started from a dialog. A printer can take long, so the dialog may be closed meanwhile: a
 * failure then goes to `onLateFailure`, and `onDone` isn't called.
 */
export function usePaperJob(onLateFailure: (message: string) => void) {
  const { isBusy, error, run, clearError } = useAction()
  const isOpen = useRef(true)
  useEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
    }
  }, [])

  const start = <Result>(job: () => Promise<Result>, onDone?: (result: Result) => void) =>
    run(async () => {
      try {
        const result = await job()
        if (isOpen.current) onDone?.(result)
      } catch (failure) {
        if (isOpen.current) throw failure
        onLateFailure(refusalText(failure))
      }
    })
  return { isBusy, error: error?.message, start, clearError }
}
