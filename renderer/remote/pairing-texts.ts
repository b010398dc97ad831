const DEFAULT_PORT = 3311

/** Whole seconds until the code expires; 0 once it has. */
export const remainingSeconds = (expiresAt: string, nowMs: number): number =>
  Math.max(0, Math.floor((Date.parse(expiresAt) - nowMs) / 1000))

/** Minutes and seconds: 09:05. */
export const formatCountdown = (seconds: number): string =>
  [Math.floor(seconds / 60), seconds % 60].map(part => String(part).padStart(2, '0')).join(':')

/** What the staff type into the phone: host and port of the server's address. */
export function serverHint(baseUrl: string): string {
  const host = baseUrl.replace(/^https?:\/\//, '').replace(/\/.*$/, '')
  return /:\d+$/.test(host) ? host : `${host}:${DEFAULT_PORT}`
}
