import { onTestFinished, vi } from 'vitest'

/** Puts the shop into Saudi Arabia's time zone until the test ends. */
export function inRiyadh(): void {
  vi.stubEnv('TZ', 'Asia/Riyadh')
  onTestFinished(() => void vi.unstubAllEnvs())
}
