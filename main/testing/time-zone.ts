import { onTestFinished, vi } from 'vitest'

/** Puts the shop into Saudi Arabia's time zone until the test ends. */
export const inRiyadh = (): void => inTimeZone('Asia/Riyadh')

/** Puts the shop where it is eleven o'clock now, for a story of one day that must not meet midnight. */
export function inTheMorning(): void {
  const hoursAhead = 11 - new Date().getUTCHours()
  // the sign of these names is the other way round
  inTimeZone(`Etc/GMT${hoursAhead > 0 ? '-' : '+'}${Math.abs(hoursAhead)}`)
}

function inTimeZone(name: string): void {
  vi.stubEnv('TZ', name)
  onTestFinished(() => void vi.unstubAllEnvs())
}
