import { useEffect, useState } from 'react'

const LATE_AFTER_MS = 8000

/** True once a request has been under way for so long that the user should hear of it. */
export function useIsLate(isBusy: boolean, afterMs = LATE_AFTER_MS): boolean {
  const [isLate, setLate] = useState(false)
  useEffect(() => {
    if (!isBusy) return
    const timer = setTimeout(() => setLate(true), afterMs)
    return () => {
      clearTimeout(timer)
      setLate(false)
    }
  }, [isBusy, afterMs])
  return isLate
}
