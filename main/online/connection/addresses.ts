import { isPrivate } from '#common/loopback.ts'

type Environment = Readonly<Record<string, string | undefined>>

/** The orders server's address as it is stored: scheme, host and port. Undefined unless it is https, or this machine. */
export function normalizeServerUrl(text: string): string | undefined {
  const url = URL.parse(text.trim())
  if (!url || url.username || url.password) return undefined
  return isPrivate(url) ? url.origin : undefined
}

/**
 * A web address that came from outside, ready to be opened or to be sent a secret. Undefined unless it is https, or
 * http to this machine or with `ORBIPOS_ALLOW_HTTP`.
 */
export function safeAddress(text: unknown, environment: Environment = process.env): string | undefined {
  const url = typeof text === 'string' ? URL.parse(text.trim()) : null
  if (!url || url.username || url.password) return undefined
  const mayBePlain = url.protocol === 'http:' && environment.ORBIPOS_ALLOW_HTTP === '1'
  if (!isPrivate(url) && !mayBePlain) return undefined
  return url.href.replace(/\/+$/, '')
}
