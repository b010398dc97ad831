import { useEffect, useState } from 'react'

/** The current time, updated at every multiple of `stepMs`. */
export function useClock(stepMs = 1000): Date {
  const [now, setNow] = useState(() => new Date())
  useEffect(() => {
    const next = setTimeout(() => setNow(new Date()), stepMs - (now.getTime() % stepMs))
    return () => clearTimeout(next)
  }, [now, stepMs])
  return now
}

/** 13:05:09, in Latin digits also in Arabic. */
export const formatClock = (date: Date, locale = 'en-GB'): string =>
  date.toLocaleTimeString(locale, {
    hour: '2-digit',
    minute: '2-digit',
    second: '2-digit',
    hourCycle: 'h23',
  })

/** A separate component, so that each tick re-renders nothing else. */
export const Clock = ({ className }: { readonly className?: string }) => (
  <time className={className}>{formatClock(useClock())}</time>
)
