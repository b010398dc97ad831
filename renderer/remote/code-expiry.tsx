/*
 * Counts down to the moment a pairing code expires, and then says that it has expired.
 */
import { useEffect, useState } from 'react'
import { useT } from '#renderer/ui/language.ts'
import { pairing as labels } from './pairing-labels.ts'
import { formatCountdown, remainingSeconds } from './pairing-texts.ts'

export function CodeExpiry({ expiresAt }: { readonly expiresAt: string }) {
  const t = useT()
  // Date.now is passed uncalled, so React calls it once for the first state.
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    // Reads the clock at each tick instead of subtracting a second, so late or skipped ticks don't
    // make the countdown drift.
    const timer = setInterval(() => setNow(Date.now()), 1000)
    // Stops the timer when the component goes away.
    return () => clearInterval(timer)
  }, [])
  const seconds = remainingSeconds(expiresAt, now)
  if (seconds === 0) return <span className="text-bad">{t(labels.expired)}</span>
  return (
    <>
      {t(labels.expiresIn)}{' '}
      <bdi className="font-medium text-ink tabular-nums">{formatCountdown(seconds)}</bdi>{' '}
      {t(labels.singleUse)}
    </>
  )
}
