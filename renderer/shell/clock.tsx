import { useEffect, useState } from 'react'

/** The current time, anew with every full second or longer step. */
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

/** Stands alone, so that a second that passes redraws nothing else. */
export const Clock = ({ className }: { readonly className?: string }) => (
  <time className={className}>{formatClock(useClock())}</time>
)
